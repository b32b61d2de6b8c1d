export { useContainer } from './ContainerProvider';
export { Icon } from './Icon';
export { mainProcessTranslationService, useIpcInvoke, useIpcSend } from './ipcHooks';
export { renderSmallPage } from './renderSmallPage';
export { ThemeContext, ThemeProvider } from './ThemeProvider';
export { MEDIA_DEVICES, useOSMediaPermissions } from './useOSMediaPermissions';
