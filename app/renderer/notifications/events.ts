import type { CLIENT_MESSAGE, ClientMessage } from './clientMessage';

declare module '../core/bus' {
  interface ServiceWorkerChannel {
    [CLIENT_MESSAGE]: [message: ClientMessage];
  }
}
