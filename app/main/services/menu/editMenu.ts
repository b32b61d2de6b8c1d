/*
 * Builds the Edit menu, whose items name an edit command as their role instead of bringing a
 * function to run.
 */
import type { EditCommand, MenuItem } from '../../../runtime/api';
import { SEPARATOR, t } from './menuItems';

export function getEditMenu(): MenuItem {
  // The role also forms the translation key: "undo" looks up "menu-edit-undo", so a new role needs
  // a text under such a key.
  const edit = (role: EditCommand, accelerator: string): MenuItem => ({
    label: t(`menu-edit-${role}`),
    role,
    accelerator,
  });
  return {
    label: t('menu-edit'),
    submenu: [
      edit('undo', 'CmdOrCtrl+Z'),
      edit('redo', 'Shift+CmdOrCtrl+Z'),
      SEPARATOR,
      edit('cut', 'CmdOrCtrl+X'),
      edit('copy', 'CmdOrCtrl+C'),
      edit('paste', 'CmdOrCtrl+V'),
      edit('selectAll', 'CmdOrCtrl+A'),
    ],
  };
}
