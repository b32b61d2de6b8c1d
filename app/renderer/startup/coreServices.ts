/*
 * Registers the page's shared objects under string keys, for code that looks them up instead of
 * importing them. Ready objects are stored directly, while values that depend on the browser or
 * the page container are given as functions.
 */
import { type AppTarget, TYPES } from '../../shared/targets';
import { appStateManager } from '../core/app-state';
import { config, ENDPOINT_CONFIG } from '../core/config';
import { consts } from '../core/consts';
import { DeviceTypeProvider } from '../core/device';
import { localizationManager } from '../core/i18n';
import type { ServiceSet } from '../core/injector';
import { log } from '../core/logging';
import { soundManager } from '../core/sounds';
import { localStorageManager } from '../core/storage';
import { createPageContainer } from './pageContainer';

/**
 * Adds types for these four keys to the injector's own interface. It has no effect at run time, so
 * each key still has to be set in register().
 */
declare module '../core/injector' {
  interface PageServices {
    'app.target': AppTarget;
    'media.devices': MediaDevices;
    'media.devices.constraints': MediaTrackSupportedConstraints;
    'media.permissions': Permissions;
  }
}

export const coreServices: ServiceSet = {
  register(services) {
    const pageContainer = createPageContainer();

    services.set('consts', consts);
    services.set('config', config);
    services.set('endpoint.config', ENDPOINT_CONFIG);
    // Read from config through a function, since the server can change while the page runs and a
    // stored string would keep the old address.
    services.set(
      'apihost',
      services.factory(() => config.APIHost),
    );
    services.set(
      'endpoint',
      services.factory(() => config.APIEndpoint),
    );
    services.set('log', log);
    services.set('localstorage.manager', localStorageManager);
    services.set('localization.manager', localizationManager);
    services.set('app.state.manager', appStateManager);
    services.set('sound.manager', soundManager);
    services.set('app.target', () => pageContainer.get(TYPES.AppTarget));
    services.set('device.type.provider', () => {
      const arch = pageContainer.get(TYPES.ArchTarget);
      return new DeviceTypeProvider({ arch, platform: pageContainer.get(TYPES.PlatformTarget) });
    });
    services.set('media.devices', () => navigator.mediaDevices);
    // Goes through the registered media devices and not through navigator, so it follows whatever
    // is set under that key.
    services.set('media.devices.constraints', () => services.get('media.devices').getSupportedConstraints());
    services.set('media.permissions', () => navigator.permissions);
    services.set('ioc.mixin', () => ({ injector: services, log: services.get('log') }));
  },
};
