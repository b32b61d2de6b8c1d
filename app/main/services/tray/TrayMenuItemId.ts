/**
 * Names the tray menu items that are changed after the menu is built, so they can be found by id.
 */
export enum TrayMenuItemId {
  doNotDisturb = 'do-not-disturb',
  minimize = 'minimize-menu-item',
  maximize = 'maximize-menu-item',
}
