import type { ServiceSet } from '../core/injector';
import { RemoteControlSocketMediator } from './RemoteControlSocketMediator';

declare module '../core/injector' {
  interface PageServices {
    'remote.control.socket.mediator': RemoteControlSocketMediator;
  }
}

export const remoteControlServices: ServiceSet = {
  register: (services) =>
    services.set('remote.control.socket.mediator', () => new RemoteControlSocketMediator(services.get('log'))),
};
