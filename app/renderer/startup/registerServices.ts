import { type IconRegistry, type iconList, iconServiceProvider } from '../../ui/icon';
import { callServices, deviceServices } from '../call-engine';
import { dialogServices } from '../components/popup';
import { connectionServices } from '../connection/lifecycle';
import { injector } from '../core/injector';
import { linkPreviewServices } from '../link-previews';
import { pinServices } from '../message-actions';
import { notificationServices } from '../notifications';
import { settingsServices } from '../records/settings';
import { remoteControlServices } from '../remote-control';
import { coreServices } from './coreServices';

declare module '../core/injector' {
  interface PageServices {
    'icon.list': typeof iconList;
    'icon.registry': IconRegistry;
  }
}

/** Only stores definitions: a service is made when somebody first asks for it. */
export function registerServices(): void {
  injector.register(coreServices);
  injector.register(iconServiceProvider);
  injector.register(dialogServices);
  injector.register(connectionServices);
  injector.register(settingsServices);
  injector.register(notificationServices);
  injector.register(pinServices);
  injector.register(linkPreviewServices);
  injector.register(remoteControlServices);
  injector.register(deviceServices);
  injector.register(callServices);
}
