/*
 * Registers the device services with the injector and is the place from which other modules import
 * the devices. The factories fetch what they need when they run, and the preview renderer builds
 * on the stream service.
 */
import type { ServiceSet } from '../../core/injector';
import { DeviceProvider } from './DeviceProvider';
import { MediaStreamService } from './MediaStreamService';
import { StreamRender } from './StreamRender';

declare module '../../core/injector' {
  // Merges these names into the injector's own interface, so that `get` knows their types. They
  // have to match the names set below.
  interface PageServices {
    'device.provider': DeviceProvider;
    'media.stream.service': MediaStreamService;
    'media.stream.render': StreamRender;
  }
}

export const deviceServices: ServiceSet = {
  register(services) {
    services.set('device.provider', () => {
      const permissions = services.get('media.permissions');
      return new DeviceProvider(services.get('media.devices'), permissions, services.get('log'));
    });
    services.set('media.stream.service', () => new MediaStreamService(services.get('media.devices')));
    services.set('media.stream.render', () => new StreamRender(services.get('media.stream.service')));
  },
};

export { Camera } from './Camera';
export type { DeviceChoice, DeviceRecord } from './DeviceRecord';
export { Microphone } from './Microphone';
export { Screen } from './Screen';
/**
 * Exported as types only: instances come from the injector.
 */
export type { DeviceProvider, MediaStreamService, StreamRender };
