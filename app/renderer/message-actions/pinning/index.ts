/*
 * Registers the hook for socket errors in the container and passes on the modal stores and their
 * openers.
 */
import type { ServiceSet } from '../../core/injector';
import { useSocketErrorSocketEvents } from './useSocketErrorSocketEvents';

export const pinServices: ServiceSet = {
  register: (container) => container.set('socket.error.subscription', { useSocketErrorSocketEvents }),
};

export * from './modalStores';
export * from './openers';
