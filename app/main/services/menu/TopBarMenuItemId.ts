/** The items that change after the menu is built. */
export enum TopBarMenuItemId {
  checkUpdateMenuItem = 'check-update-menu-item',
  downloadUpdateMenuItem = 'download-update-menu-item',
  updateAndRestartMenuItem = 'update-and-restart-menu-item',
  enableDebugMenuItem = 'enable-debug-menu-item',
}
