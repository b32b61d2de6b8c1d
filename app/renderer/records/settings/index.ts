export { ChatPicture, type ThemeBackground } from './ChatPicture';
export * from './enumerations';
export { GuiSettings } from './GuiSettings';
export { isNoiseSuppressionSupported } from './MediaSettings';
export { type Pictures, ResourcesModel } from './ResourcesModel';
export { settingsServices, startSettings } from './startSettings';
export type { EffectRecord, GuiAttributes, MediaAttributes } from './storedSettings';
export { UploadAddresses } from './UploadAddresses';
export type { PermissionSource } from './watchPermissions';
