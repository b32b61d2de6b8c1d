export { ContextMenuComponent } from './ContextMenuComponent';
export { type ContextMenuItem, ContextMenuModel, type MenuSubviewProps, pointerOf } from './ContextMenuModel';
export {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  type ContextMenuPosition,
  INNER_OFFSETS,
  MENU_ICON_OPTIONS,
  SUBVIEW_POSITION,
} from './constants';
