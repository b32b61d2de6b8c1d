import type { Off, Rect } from '../../../runtime/api';
import { type PageArgs, type PageChannel, RemoteControlSocket } from '../../../shared/channels';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import { type ChannelLayer, sendToPage } from '../../shell/channels';
import { withinTime } from '../../shell/timing/withinTime';
import { type ForwardingScene, InputForwarder } from './InputForwarder';
import { InputPipes } from './InputPipes';
import { Device, RemoteControlPipeMessage } from './RemoteControlPipeMessage';

export type ClientId = string | number;

export type RemoteControlClientState =
  'CONNECTED' | 'CONTROL_REQUEST_SENT' | 'CONTROL_REQUEST_RECEIVED' | 'SLAVE' | 'MASTER';

interface RemoteControlClientOptions extends ForwardingScene {
  channels: ChannelLayer;
  pipePath(name: string): string;
  /** Gives up a connection that is still being opened. */
  signal?: AbortSignal;
  /** The display that this workstation shares. */
  getScreenBounds(): Rect | null;
  onError(payload: unknown): void;
  onDisconnect(): void;
  controlRequestHandle(masterClientId: ClientId): Promise<boolean>;
  controlResponseHandle(accepted: boolean): void;
  controlStopHandle(): void;
  pairDisconnectHandle(): void;
}

const CONNECT_LIMIT_MS = 15_000;
const STOP_LIMIT_MS = 5000;
const VIOLATION = 'Protocol violation!';
const NO_CONNECTION = 'Server connection error';

function isRefusedToken(error: unknown): boolean {
  const { description, message } = Object(error);
  return String(description?.message ?? message).includes('401');
}

/**
 * One connection: the server's protocol, spoken through the page's socket, and the pipes of the input service.
 * A peer's input reaches the service only in "SLAVE", and however that state ends, every key is released.
 */
export class RemoteControlClient {
  private state: RemoteControlClientState | null = null;
  private readonly opened = createDeferred();
  private readonly pipes: InputPipes;
  private readonly forwarder: InputForwarder;
  private listeners: Off[] = [];
  /** The answer to the peer's request that is being decided. An earlier request's answer is not it. */
  private awaitedAnswer?: Promise<boolean>;
  /** There while the server has yet to acknowledge a stop. What it says of stops until then is about the ended control. */
  private acknowledgement?: Deferred<void>;

  private constructor(private readonly options: RemoteControlClientOptions) {
    this.pipes = new InputPipes(options.pipePath);
    this.forwarder = new InputForwarder(options, this.pipes);
  }

  static async create(options: RemoteControlClientOptions): Promise<RemoteControlClient> {
    const client = new RemoteControlClient(options);
    options.signal?.addEventListener('abort', () => client.destruct());
    client.listen();
    client.send(RemoteControlSocket.emitConnect);
    try {
      await withinTime(client.opened, CONNECT_LIMIT_MS, NO_CONNECTION);
      return client;
    } catch (error) {
      client.destruct();
      throw error;
    }
  }

  controlRequest(slaveClientId: ClientId): void {
    if (this.state !== 'CONNECTED') throw new Error(VIOLATION);
    this.enter('CONTROL_REQUEST_SENT');
    this.send(RemoteControlSocket.emitControlRequest, { slaveClientId });
  }

  /** Control ends here at once. A server that does not acknowledge it only delays the news. */
  async controlStop(): Promise<void> {
    if (!this.isInControl) throw new Error(VIOLATION);
    this.enter('CONNECTED');
    const acknowledgement = createDeferred();
    this.acknowledgement = acknowledgement;
    const limit = setTimeout(() => this.endStop(acknowledgement), STOP_LIMIT_MS);
    this.send(RemoteControlSocket.emitControlStop);
    await acknowledgement.finally(() => clearTimeout(limit));
    // On a slow line the next request may be under way already.
    if (this.state === 'CONNECTED') this.options.controlStopHandle();
  }

  private endStop(acknowledgement = this.acknowledgement): void {
    acknowledgement?.resolve();
    if (this.acknowledgement === acknowledgement) this.acknowledgement = undefined;
  }

  start(): void {
    this.forwarder.start();
  }

  pause(): void {
    this.forwarder.pause();
  }

  destruct(): void {
    if (this.listeners.length === 0) return;
    this.options.logger.debug('#removeAllSocketListeners()');
    for (const off of this.listeners.splice(0)) off();
    this.enter(null);
    // Also a socket that is still connecting: it would come up with nobody to answer it.
    this.send(RemoteControlSocket.emitClose);
    this.pipes.close();
    this.opened.reject(new Error(NO_CONNECTION));
    this.acknowledgement?.reject(new Error(NO_CONNECTION));
  }

  private get isInControl(): boolean {
    return this.state === 'SLAVE' || this.state === 'MASTER';
  }

  /**
   * Both have stopped at once, or the peer has left just then. Taken for news of whom the user has asked since, it would end
   * that question, and a complaint would end it there.
   */
  private get isOfEndedControl(): boolean {
    return this.acknowledgement !== undefined && !this.isInControl;
  }

  private enter(state: RemoteControlClientState | null): void {
    if (this.state === 'SLAVE') this.releaseButtons();
    if (this.state === 'MASTER') this.forwarder.end();
    this.awaitedAnswer = undefined;
    this.state = state;
  }

  private listen(): void {
    const { channels, onError, onDisconnect } = this.options;
    const fail = (_from: unknown, payload: unknown) => {
      this.destruct();
      onError(payload);
    };
    this.listeners = [
      channels.on(RemoteControlSocket.onConnect, () => this.send(RemoteControlSocket.emitAuth)),
      channels.on(RemoteControlSocket.onAuth, () => this.onSocketAuth()),
      channels.on(RemoteControlSocket.onControlRequest, (_from, data) => this.onSocketControlRequest(data)),
      channels.on(RemoteControlSocket.onControlResponse, (_from, data) => this.onSocketControlResponse(data)),
      channels.on(RemoteControlSocket.onControlCommand, (_from, { command }) => this.onSocketControlCommand(command)),
      channels.on(RemoteControlSocket.onControlStop, () => this.onSocketControlStop()),
      channels.on(RemoteControlSocket.emitControlStop, () => this.endStop()),
      channels.on(RemoteControlSocket.onPairDisconnected, () => this.onSocketPairDisconnected()),
      channels.on(RemoteControlSocket.onError, fail),
      channels.on(RemoteControlSocket.onErrorMessage, fail),
      channels.on(RemoteControlSocket.onDisconnect, () => {
        this.destruct();
        onDisconnect();
      }),
      channels.on(RemoteControlSocket.onConnectionError, (_from, error) => {
        if (isRefusedToken(error)) this.opened.reject(new Error('Authorisation error'));
        this.destruct();
      }),
    ];
  }

  private onSocketAuth(): void {
    this.options.logger.debug('#onSocketAuth');
    if (this.state !== null) return;
    this.enter('CONNECTED');
    this.pipes
      .configRemoteControl((record) => this.state === 'MASTER' && this.forwarder.handleRecord(record))
      .then(this.opened.resolve, this.opened.reject);
  }

  private async onSocketControlRequest(data: { masterClientId: ClientId }): Promise<void> {
    this.trace(`#onSocketControlRequest() data: ${JSON.stringify(data)}`);
    if (!this.admits(this.state === 'CONNECTED', 'Client busy!')) return;
    this.enter('CONTROL_REQUEST_RECEIVED');
    const answer = this.options.controlRequestHandle(data.masterClientId);
    this.awaitedAnswer = answer;
    const accepted = await answer;
    if (this.awaitedAnswer !== answer) return;
    this.enter(accepted ? 'SLAVE' : 'CONNECTED');
    this.send(RemoteControlSocket.emitControlResponse, { accepted });
  }

  private onSocketControlResponse(data: { accepted: boolean }): void {
    this.trace(`#onSocketControlResponse(controlResponseHandle, data) data: ${JSON.stringify(data)}`);
    if (!this.admits(this.state === 'CONTROL_REQUEST_SENT')) return;
    this.enter(data.accepted ? 'MASTER' : 'CONNECTED');
    this.options.controlResponseHandle(data.accepted);
  }

  private onSocketControlCommand(command: number[]): void {
    if (!this.admits(this.state === 'SLAVE')) return;
    const record = RemoteControlPipeMessage.fromCommand(command);
    if (record) this.inject(record);
    else this.options.logger.error(`A command of ${command.length} values is no input record: dropped`);
  }

  private inject(record: RemoteControlPipeMessage): void {
    const { logger, getScreenBounds } = this.options;
    if (!Object.values<bigint>(Device).includes(record.device)) logger.error(`Unsupported device id: ${record.device}`);
    if (record.device === Device.mouse) {
      const screen = getScreenBounds();
      if (screen) this.pipes.write(record.mappedOnto(screen));
    } else {
      this.pipes.write(record);
    }
  }

  private onSocketControlStop(): void {
    this.trace('#onSocketControlStop(controlStopHandle)');
    if (this.isOfEndedControl) return;
    if (!this.admits(this.isInControl)) return;
    this.enter('CONNECTED');
    this.options.controlStopHandle();
  }

  private onSocketPairDisconnected(): void {
    this.trace('#onSocketPairDisconnected(pairDisconnectHandle)');
    if (this.isOfEndedControl) return;
    if (!this.admits(this.state !== 'CONNECTED' && this.state !== null)) return;
    if (this.state !== 'SLAVE') this.releaseButtons();
    this.enter('CONNECTED');
    this.options.pairDisconnectHandle();
  }

  private releaseButtons(): void {
    this.options.logger.debug('#sendReleaseButtonsCommandToWindowsService()');
    this.pipes.write(RemoteControlPipeMessage.release);
  }

  private trace(text: string): void {
    this.options.logger.debug(`${text}, ClientState: ${this.state}`);
  }

  /** A message that comes in the wrong state changes nothing, and the peer is told so. */
  private admits(isExpected: boolean, message = VIOLATION): boolean {
    if (!isExpected) this.send(RemoteControlSocket.emitErrorMessage, { message });
    return isExpected;
  }

  private send<Channel extends PageChannel>(channel: Channel, ...args: PageArgs<Channel>): void {
    sendToPage(this.options.renderWindow.contents, channel, ...args);
  }
}
