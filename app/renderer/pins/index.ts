import type { ServiceSet } from '../core/injector';
import { useSocketErrorSocketEvents } from './useSocketErrorSocketEvents';

export const pinServices: ServiceSet = {
  register: (container) => container.set('socket.error.subscription', { useSocketErrorSocketEvents }),
};

export { MessagesPinnedBanner } from './banner/MessagesPinnedBanner';
export { PinTracking } from './banner/PinTracking';
export { MessagesPinnedDrawer } from './drawer/MessagesPinnedDrawer';
