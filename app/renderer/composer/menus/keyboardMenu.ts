import type { ContextMenuItem } from '../../components/context-menu';
import { KEYBOARD_CONTEXT_MENU_TYPES, MESSAGE_ACTIONS_TYPE, MESSAGE_ENTITY_TYPE } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { TextEditorModel } from '../editor/TextEditorModel';

/** The entries of the field's own menu, for the selection and the link that the editor has saved. */
export function keyboardMenuItems(editor: TextEditorModel): ContextMenuItem[] {
  const isNoSelection = editor.isNoSelection();
  const formats = editor.getSelectedTextFormattingOptions();

  const action = (name: keyof typeof MESSAGE_ACTIONS_TYPE, titleKey: string, isDisabled = false) => ({
    option: KEYBOARD_CONTEXT_MENU_TYPES[name],
    title: localizationManager.get(titleKey),
    action: () => editor.handleNotFormattingActions(MESSAGE_ACTIONS_TYPE[name]),
    isDisabled,
  });
  const format = (name: 'BOLD' | 'ITALIC' | 'UNDERLINE' | 'STRIKE', titleKey: string) => ({
    option: KEYBOARD_CONTEXT_MENU_TYPES[name],
    title: localizationManager.get(titleKey),
    action: () => editor.formatText(MESSAGE_ENTITY_TYPE[name]),
    isDisabled: isNoSelection || formats.common.includes(MESSAGE_ENTITY_TYPE[name]),
  });
  const linkItems = editor.savedSmartLink
    ? [action('EDIT_LINK', 'smart-link-edit'), action('REMOVE_LINK', 'smart-link-remove')]
    : [action('ADD_LINK', 'smart-link-add')];

  return [
    action('UNDO', 'undo', !editor.history.isUndoAllowed(editor.getHtmlString())),
    action('REDO', 'redo', !editor.history.isRedoAllowed()),
    action('CUT', 'cut', isNoSelection),
    action('COPY', 'dialog-context-menu-copy', isNoSelection),
    action('PASTE', 'paste'),
    {
      option: 'formatting',
      title: localizationManager.get('formatting'),
      submenu: [
        format('BOLD', 'bold'),
        format('ITALIC', 'italic'),
        format('UNDERLINE', 'underline'),
        format('STRIKE', 'decoration'),
        action('REMOVE_FORMATTING', 'without_formatting', !formats.hasAny),
        ...(editor.isSmartLinkSupported ? linkItems : []),
      ],
    },
    action('SELECT_ALL', 'selectAll'),
  ];
}
