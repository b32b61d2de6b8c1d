export * from './enumerations';
export { type GuiAttributes, GuiSettings, type ThemeBackground } from './GuiSettings';
export { type EffectRecord, isNoiseSuppressionSupported, type MediaAttributes, MediaSettings } from './MediaSettings';
export { type Pictures, ResourcesModel } from './ResourcesModel';
export { SettingsModel } from './SettingsModel';
export { settingsServices, startSettings } from './startSettings';
export type { PermissionSource } from './watchPermissions';
