export { ChatPicture, type ThemeBackground } from './ChatPicture';
export * from './enumerations';
export { type GuiAttributes, GuiSettings } from './GuiSettings';
export { type EffectRecord, isNoiseSuppressionSupported, type MediaAttributes } from './MediaSettings';
export { type Pictures, ResourcesModel } from './ResourcesModel';
export { settingsServices, startSettings } from './startSettings';
export { UploadAddresses } from './UploadAddresses';
export type { PermissionSource } from './watchPermissions';
