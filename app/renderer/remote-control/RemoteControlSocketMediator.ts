import { RemoteControlSocket } from '../../shared/channels/remoteControlNames';
import type { Logger } from '../../shared/logging';
import { hostIpc, listenToHost } from '../core/host';
import { type RemoteControlSocketHandlers, RemoteControlSocketService } from './RemoteControlSocketService';

const toHost: RemoteControlSocketHandlers = {
  connectHandler: () => hostIpc.send(RemoteControlSocket.onConnect),
  authHandler: () => hostIpc.send(RemoteControlSocket.onAuth),
  disconnectHandler: () => hostIpc.send(RemoteControlSocket.onDisconnect),
  errorhandler: (error) => hostIpc.send(RemoteControlSocket.onError, error),
  connectionErrorHandler: (error) => hostIpc.send(RemoteControlSocket.onConnectionError, error),
  errorMessageHandler: (payload) => hostIpc.send(RemoteControlSocket.onErrorMessage, payload),
  controlRequestHandler: (payload) => hostIpc.send(RemoteControlSocket.onControlRequest, payload),
  controlResponseHandler: (payload) => hostIpc.send(RemoteControlSocket.onControlResponse, payload),
  controlCommandHandler: (payload) => hostIpc.send(RemoteControlSocket.onControlCommand, payload),
  controlStopHandler: () => hostIpc.send(RemoteControlSocket.onControlStop),
  pairDisconnectedHandler: () => hostIpc.send(RemoteControlSocket.onPairDisconnected),
};

/** The socket lies in the page because the session does. The page decides nothing: it relays, both ways. */
export class RemoteControlSocketMediator {
  private remoteControlService: RemoteControlSocketService | null = null;
  private listeners: (() => void)[] = [];

  constructor(private readonly logger: Logger) {}

  get isEnabled(): boolean {
    return this.remoteControlService !== null;
  }

  initialize(): void {
    if (this.isEnabled) return;
    this.logger.debug('Remote control socket mediator has been initialized');
    const service = new RemoteControlSocketService(toHost);
    this.remoteControlService = service;
    this.listeners = [
      listenToHost(RemoteControlSocket.emitConnect, () => void service.connect()),
      listenToHost(RemoteControlSocket.emitAuth, () => service.auth()),
      listenToHost(RemoteControlSocket.emitClose, () => service.close()),
      listenToHost(RemoteControlSocket.emitErrorMessage, (payload) => service.errorMessage(payload)),
      listenToHost(RemoteControlSocket.emitControlRequest, (payload) => service.controlRequest(payload)),
      listenToHost(RemoteControlSocket.emitControlResponse, (payload) => service.controlResponse(payload)),
      listenToHost(RemoteControlSocket.emitControlCommand, (payload) => service.controlCommand(payload)),
      listenToHost(RemoteControlSocket.emitControlStop, () =>
        service.controlStop(() => hostIpc.send(RemoteControlSocket.emitControlStop)),
      ),
    ];
  }

  terminate(): void {
    if (!this.isEnabled) return;
    this.logger.debug('Remote control socket mediator has been terminated');
    this.remoteControlService?.close();
    this.remoteControlService = null;
    for (const stop of this.listeners.splice(0)) stop();
  }
}
