import type { ServiceSet } from '../../core/injector';
import { apiClientFactory } from '../http';
import { loginUserManager } from '../session';
import { socketIOManager } from '../socket';

export { createForcedLogoutHandler } from './createForcedLogoutHandler';
export { followSessionAndServer } from './followSessionAndServer';
export { pointAtServer } from './pointAtServer';

export const connectionServices: ServiceSet = {
  register(container) {
    container.set('login.user.manager', loginUserManager);
    container.set('socket.io.manager', socketIOManager);
    container.set('api.client.factory', apiClientFactory);
  },
};
