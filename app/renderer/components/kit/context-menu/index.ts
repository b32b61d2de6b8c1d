export { ContextMenuList, ContextMenuSubmenu, MenuItem } from './ContextMenuList';
export { ContextMenuProvider, useContextMenu } from './ContextMenuProvider';
export {
  CONTEXT_MENU_TYPE,
  ContextMenuStore,
  closeMenu,
  type MenuEntry,
  type MenuSubview,
  openMenu,
} from './ContextMenuStore';
export { PERMANENT_INNER_OFFSET } from './placement';
