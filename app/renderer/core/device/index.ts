export { DeeplinkHandler, Device } from './DeeplinkHandler';
export { DeviceTypeProvider } from './DeviceTypeProvider';
export { isDesktop, isMobile, parseUserAgent, type UserAgentFacts } from './parseUserAgent';
