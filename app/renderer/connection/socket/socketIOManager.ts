import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { responsecodeProccessIdEmpty, responsecodeTokenInvalid, socketUnauthorized } from '../../core/consts';
import { getRandomString } from '../../core/helpers';
import { hostIpcHelpers } from '../../core/host';
import { log as pageLog, type WebLogger } from '../../core/logging';
import { loggable, timeStamp } from '../logging';
import { offlineManager } from '../offline';
import type { AuthApiService, RefreshError, WebApiHolder } from '../rest';
import { asRecord, loginUserManager } from '../session';
import { SOCKET_ERROR_COMMAND, SOCKET_ERRORS } from './eventNames';
import { type ClientEvent, outbox } from './outbox';
import { RetryTimer } from './RetryTimer';
import { SocketConnection } from './SocketConnection';
import { SocketStore } from './SocketStore';
import { registerServerEvents } from './serverEvents';
import { showSocketError } from './showSocketError';

const PROCESS_ID_LENGTH = 16;
/** What happens between a list's answer and a login that takes longer reaches nobody. */
const QUICK_LOGIN_MS = 1000;

/** Whoever is removed from a group while reading or typing there has asked for nothing that could have failed. */
const UNASKED_COMMANDS = new Set<unknown>([SOCKET_ERRORS.TYPING, SOCKET_ERRORS.DRAFT, SOCKET_ERRORS.READING]);

/**
 * The page's one realtime connection. When the server refuses its login, the token is renewed and the login repeated.
 * Whoever is refused the renewed one as well is signed out.
 */
export class SocketIOManager {
  ioNsp?: SocketConnection;
  private processId = '';
  /** True while a refresh is under way; further refusals are answers to the same dead token. */
  private isConnecting = false;
  private isReconnected = false;
  /** When the login that is under way left together with `SOCKET_RECONNECT`. */
  private loginAnnouncedAt?: number;
  /** No login has been confirmed since the last `SOCKET_RECONNECT`. The next one brings `SOCKET_BEGINS_TO_HEAR`. */
  private isCatchUpDue = false;
  /** With the last login on this connection. Sent again, it would only be refused again. */
  private offeredToken?: string;
  /** Because the one before it had been refused. */
  private renewedToken?: string | null;
  private authApiService?: AuthApiService;
  private log = pageLog;
  private readonly restarting = new RetryTimer(true);
  private readonly refreshing = new RetryTimer();

  init(holder: WebApiHolder, log: WebLogger): void {
    this.removeEventListeners();
    this.log = log;
    this.authApiService = holder.requireClient().authApiService;
    this.log.debug('Handle user login reconnected');
    this.dropConnectionToOtherServer();
    this.isConnecting = false;
    eventBus.on(APP_EVENTS.USER_LOGIN, this.connect);
  }

  removeEventListeners(): void {
    eventBus.findAndRemoveRegisteredEvents([{ events: APP_EVENTS.USER_LOGIN, callback: this.connect }]);
  }

  /** Also ends a connection that is still trying to come back. */
  stopListening(): void {
    this.removeEventListeners();
    this.restarting.reset();
    this.drop();
  }

  /** The server may still have to accept the login. */
  get isConnected(): boolean {
    return this.ioNsp?.connected ?? false;
  }

  get isLoginned(): boolean {
    return this.ioNsp?.isLoggedIn ?? false;
  }

  readonly connect = (): void => {
    hostIpcHelpers.setValueToStorage('APP_HAS_USER_EVER_LOGGED_IN', true);
    this.restarting.cancel();
    this.dropConnectionToOtherServer();
    if (!this.ioNsp) {
      this.log.debug('Socket connection not exist - create socket');
      this.createConnection();
    } else if (!this.ioNsp.connected) {
      this.log.debug(`Socket disconnected - try to open socket again${timeStamp()}`);
      this.ioNsp.open();
    } else {
      this.log.debug(
        `Connect method called but connection already exists - sent login message with token${timeStamp()}`,
      );
      if (!this.isLoginned && loginUserManager.getToken() !== this.offeredToken) this.sendLogin();
    }
    if (!this.isLoginned) offlineManager.handleLine(false);
    // Also for a connection that stayed: a logout empties the store.
    if (SocketStore.getState().socket !== this.ioNsp) void SocketStore.getState().initSocket();
  };

  /** Without a logged-in connection the event waits for one; with nobody signed in it goes nowhere. */
  emit(name: string, payload?: unknown): void {
    if (this.ioNsp) this.ioNsp.emit(name, payload);
    else outbox.add({ name, payload });
  }

  /** Such events wait in the outbox until the answered way to let them go is called. */
  holdBack(isMeant: (event: ClientEvent) => boolean): () => void {
    const release = outbox.holdBack(isMeant);
    return () => {
      release();
      this.ioNsp?.sendWaiting(isMeant);
    };
  }

  push(_roomId: unknown, name: string, payload?: unknown): void {
    this.emit(name, payload);
  }

  resetOptions(): void {
    this.isConnecting = false;
    this.isReconnected = false;
    this.offeredToken = undefined;
    this.renewedToken = undefined;
    this.refreshing.cancel();
  }

  /** A connection that is down stays, and goes on trying. */
  disconnect(): void {
    this.restarting.cancel();
    if (this.ioNsp?.connected) {
      this.log.debug(`Close socket connection${timeStamp()}`);
      this.drop();
    }
    this.resetOptions();
    offlineManager.handleLine(true);
  }

  private drop(): void {
    this.ioNsp?.close();
    this.ioNsp = undefined;
    this.resetOptions();
  }

  private dropConnectionToOtherServer(): void {
    if (this.ioNsp && this.ioNsp.address !== config.socketUrl) this.drop();
  }

  private createConnection(): void {
    this.processId = getRandomString(PROCESS_ID_LENGTH);
    const connection = new SocketConnection(config.socketUrl);
    this.ioNsp = connection;
    connection
      .on('connect', () => this.handleConnect())
      .on('reconnect', () => {
        this.isReconnected = true;
        this.log.debug(`Socket reconnected${timeStamp()}`);
      })
      .on('connect_error', (error?: Error) => {
        this.resetOptions();
        this.log.debug(`Socket not connected, reason: ${error?.message}${timeStamp()}`);
      })
      .on('disconnect', (reason: string, details: unknown) => {
        this.resetOptions();
        offlineManager.handleLine(false);
        this.log.debug(`Socket disconnected, reason: ${reason}, details: ${loggable(details)}${timeStamp()}`);
      })
      .on('logined', () => {
        this.restarting.reset();
        this.refreshing.reset();
        this.isCatchUpDue = false;
        offlineManager.handleLine(true);
        const isQuick = performance.now() - (this.loginAnnouncedAt ?? Number.NEGATIVE_INFINITY) < QUICK_LOGIN_MS;
        if (!isQuick) channel('socket-channel').trigger(APP_EVENTS.SOCKET_BEGINS_TO_HEAR);
      })
      .on(SOCKET_ERROR_COMMAND, (payload: unknown) => this.handleError(payload));
    registerServerEvents(connection, this.log);
    connection.open();
  }

  private sendLogin(): boolean {
    const token = this.ioNsp && loginUserManager.getTokenFor(this.ioNsp.address);
    this.loginAnnouncedAt = this.isReconnected && !this.isCatchUpDue ? performance.now() : undefined;
    if (!token) return false;
    this.offeredToken = token;
    this.ioNsp?.logIn({ token, processId: this.processId, UUID: loginUserManager.getUUID(), client: 'web' });
    return true;
  }

  private handleConnect(): void {
    this.renewedToken = undefined;
    if (!this.sendLogin()) return;
    if (this.loginAnnouncedAt !== undefined) {
      this.isCatchUpDue = true;
      channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
    }
    this.isReconnected = false;
    this.isConnecting = false;
    this.log.debug(`Socket connected${timeStamp()}`);
    channel('socket-channel').trigger(APP_EVENTS.SOCKET_CONNECT);
  }

  private handleError(payload: unknown): void {
    this.log.error(`Socket error: ${loggable(payload)}`);
    const { code: givenCode, command } = asRecord(payload);
    const code = Number(givenCode);
    if (code === socketUnauthorized || code === responsecodeTokenInvalid) {
      this.handleRefusedToken();
    } else if (code === responsecodeProccessIdEmpty) {
      this.log.debug('Socket return 4000052 (empty processId) - try to reconnect (disconnect and then connect)');
      this.disconnect();
      this.restarting.schedule(this.connect);
    } else if (this.ioNsp?.isLoggingIn) {
      this.ioNsp.startAnew();
    } else if (!UNASKED_COMMANDS.has(command)) {
      showSocketError(code);
    }
  }

  private handleRefusedToken(): void {
    this.ioNsp?.loseLogin();
    if (this.isConnecting) return;
    const token = loginUserManager.getToken();
    if (token && token === this.renewedToken) {
      this.disconnect();
      eventBus.trigger(APP_EVENTS.USER_LOGOUT);
      this.log.debug(`Is not first attempt to login${timeStamp()}`);
    } else if (token && token !== this.offeredToken) {
      // Some request has had it renewed since.
      this.connect();
    } else {
      void this.refreshAndLogIn();
    }
  }

  private async refreshAndLogIn(): Promise<void> {
    const isSameSession = loginUserManager.watchSession();
    this.isConnecting = true;
    try {
      await this.authApiService?.refresh();
      if (!isSameSession()) return;
      this.renewedToken = loginUserManager.getToken();
      // After a relogin the login has been repeated already, and `connect` sends no third one.
      this.connect();
    } catch (error) {
      this.log.error(`Error refresh token: ${loggable(error)}`);
      // Nothing else would wake a connection that is open but not logged in.
      if (!(error as RefreshError).isSessionOver) this.refreshing.schedule(() => this.retryRefresh());
    } finally {
      this.isConnecting = false;
    }
  }

  private retryRefresh(): void {
    if (this.ioNsp?.connected && !this.isLoginned) this.handleRefusedToken();
  }
}

export const socketIOManager = new SocketIOManager();

declare module '../../core/injector' {
  interface PageServices {
    'socket.io.manager': SocketIOManager;
  }
}
