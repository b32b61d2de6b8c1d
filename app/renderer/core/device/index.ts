export { DeeplinkHandler, Device } from './DeeplinkHandler';
export { DeviceTypeProvider } from './DeviceTypeProvider';
export { isDesktop, parseUserAgent } from './parseUserAgent';
