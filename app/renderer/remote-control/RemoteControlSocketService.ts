import type { Socket } from 'socket.io-client';
import { DefaultSocketIOCommand, RemoteControlSocketCommand } from '../../shared/channels/remoteControlNames';
import { loginUserManager } from '../connection/session';
import { socketTarget } from '../connection/socket';
import { config } from '../core/config';

/** Payloads are passed on as the server sent them; the bridge checks them. */
export interface RemoteControlSocketHandlers {
  connectHandler(): void;
  authHandler(): void;
  disconnectHandler(): void;
  errorhandler(error: unknown): void;
  connectionErrorHandler(error: unknown): void;
  errorMessageHandler(payload: unknown): void;
  controlRequestHandler(payload: { masterClientId: string | number }): void;
  controlResponseHandler(payload: { accepted: boolean }): void;
  controlCommandHandler(payload: { command: number[] }): void;
  controlStopHandler(): void;
  pairDisconnectedHandler(): void;
}

/** Owns at most one socket to the server's relay. It never reconnects: the host decides that. */
export class RemoteControlSocketService {
  private socket: Socket | null = null;
  private attempt?: symbol;

  constructor(private readonly handlers: RemoteControlSocketHandlers) {}

  static get token(): string | null {
    return loginUserManager.token;
  }

  static get socketOptions(): { url: string; path: string } {
    const { NAMESPACE, PATH } = config.REMOTE_CONTROL;
    return socketTarget(config.APIHost + NAMESPACE, PATH);
  }

  async connect(): Promise<void> {
    this.close();
    const attempt = Symbol();
    this.attempt = attempt;
    try {
      // Loaded only now: most runs never use remote control.
      const { io } = await import('socket.io-client');
      if (this.attempt !== attempt) return;
      const { url, path } = RemoteControlSocketService.socketOptions;
      this.socket = this.follow(io(url, { path, forceNew: true, transports: ['websocket'], reconnection: false }));
    } catch (error) {
      this.handlers.connectionErrorHandler(error);
    }
  }

  /** Says nothing of it: the host might take that news for the end of its next connection. */
  close(): void {
    this.attempt = undefined;
    this.socket?.off().close();
    this.socket = null;
  }

  auth(): void {
    this.emit(RemoteControlSocketCommand.auth, RemoteControlSocketService.token);
  }

  errorMessage(payload: object): void {
    this.emit(RemoteControlSocketCommand.errorMessage, payload);
  }

  controlRequest(payload: object): void {
    this.emit(RemoteControlSocketCommand.controlRequest, payload);
  }

  controlResponse(payload: object): void {
    this.emit(RemoteControlSocketCommand.controlResponse, payload);
  }

  controlCommand(payload: object): void {
    this.emit(RemoteControlSocketCommand.controlCommand, payload);
  }

  controlStop(acknowledgement: () => void): void {
    this.emit(RemoteControlSocketCommand.controlStop, {}, acknowledgement);
  }

  private emit(event: string, payload: unknown, acknowledgement: (() => void) | null = null): void {
    this.socket?.emit(event, payload, acknowledgement);
  }

  private follow(socket: Socket): Socket {
    const { handlers } = this;
    return socket
      .once(DefaultSocketIOCommand.connect, handlers.connectHandler)
      .once(DefaultSocketIOCommand.disconnect, handlers.disconnectHandler)
      .on(DefaultSocketIOCommand.error, handlers.errorhandler)
      .on(DefaultSocketIOCommand.connectError, handlers.connectionErrorHandler)
      .on(RemoteControlSocketCommand.authorized, handlers.authHandler)
      .on(RemoteControlSocketCommand.errorMessage, handlers.errorMessageHandler)
      .on(RemoteControlSocketCommand.controlRequest, handlers.controlRequestHandler)
      .on(RemoteControlSocketCommand.controlResponse, handlers.controlResponseHandler)
      .on(RemoteControlSocketCommand.controlCommand, handlers.controlCommandHandler)
      .on(RemoteControlSocketCommand.controlStop, handlers.controlStopHandler)
      .on(RemoteControlSocketCommand.pairDisconnected, handlers.pairDisconnectedHandler);
  }
}
