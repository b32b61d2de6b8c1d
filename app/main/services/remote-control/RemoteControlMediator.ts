import type { AppWindow, Off } from '../../../runtime/api';
import { IpcEntryEvent, RemoteControlCommand, RemoteControlEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator, RENDERER_INITIALIZE, sendToPage } from '../../shell/channels';
import { loggable } from '../../shell/logging/loggable';
import { InputServiceError } from './InputPipes';
import type { ClientId } from './RemoteControlClient';
import type { RemoteControlService } from './RemoteControlService';

const REOPENING_PAUSE_MS = 5000;

/**
 * Turns what the conference window wants into connections. The page relays one socket, so one is opened at a time. Whoever
 * shares a display can be asked for it as long as it is shared: a connection that has closed meanwhile is opened again.
 */
export class RemoteControlMediator extends EventMediator {
  private opening?: AbortController;
  /** Whom to ask once the connection is open. */
  private wantedPeer: ClientId = '';
  private reopening?: NodeJS.Timeout;

  constructor(
    private readonly log: Logger,
    private readonly service: RemoteControlService,
    private readonly window: AppWindow,
  ) {
    super(log, 'Remote control');
    if (!service.isFeatureSupported) return;
    service.onClosed = () => this.planReopening();
    this.initialize();
  }

  protected listen(): Off[] {
    const { channels, window } = this;
    return [
      channels.on(RemoteControlEvent.Request, (_from, peer, statistics) => this.request(peer, statistics)),
      channels.on(RemoteControlEvent.StartShared, (_from, displayId) => this.startShared(displayId)),
      channels.on(RemoteControlEvent.Pause, () => this.pause()),
      channels.on(RemoteControlEvent.Stop, () => this.stop()),
      channels.on(RemoteControlEvent.StopShared, () => this.stopShared()),
      channels.on('isToolsVisible', (_from, isVisible) => this.tools(isVisible)),
      channels.on('controlledScreenSize', (_from, size) => {
        this.service.videoStatistics = size;
      }),
      channels.on('controlledScreenPlace', (_from, place) => {
        this.service.videoPlace = place;
      }),
      channels.on(IpcEntryEvent.offline, () => this.loseLine()),
      // A new page shares nothing yet.
      channels.on(RENDERER_INITIALIZE, () => this.terminateRemoteControl()),
      window.on('closed', () => this.terminateRemoteControl()),
      window.on('blur', () => this.pause()),
    ];
  }

  @loggable
  async request(slaveClientId: ClientId, videoStatistics: unknown): Promise<void> {
    const { service } = this;
    try {
      service.instance?.controlRequest(slaveClientId);
    } catch (error) {
      // Somebody else asks for this screen just now. The page would wait for an answer for ever.
      sendToPage(this.window.contents, RemoteControlCommand.ERROR, error);
      throw error;
    }
    service.videoStatistics = videoStatistics;
    service.remoteControlState = 'REQUEST_SENT';
    this.wantedPeer = slaveClientId;
    await this.connect();
  }

  @loggable
  async startShared(displayId: string): Promise<void> {
    if (!displayId) return;
    this.service.videoScreenId = displayId;
    await this.connect();
  }

  @loggable
  async stop(): Promise<void> {
    const { service } = this;
    const { instance, remoteControlState: state } = service;
    if (state === 'MASTER' || state === 'SLAVE') await instance?.controlStop();
    // The server may take seconds to acknowledge it. Whom the user has asked since may have said Yes by then.
    const hasAskedAgain = state === 'MASTER' && ['REQUEST_SENT', 'MASTER'].includes(service.remoteControlState);
    if (!hasAskedAgain && (state === 'MASTER' || state === 'REQUEST_SENT')) this.close();
  }

  @loggable
  async stopShared(): Promise<void> {
    const { service } = this;
    const { remoteControlState: state } = service;
    service.videoScreenId = null;
    if (state === 'SLAVE') {
      service.remoteControlState = 'CONNECTED';
      // With no display left to share, the completed stop closes the connection.
      await service.instance?.controlStop();
    } else if (state !== 'MASTER' && state !== 'REQUEST_SENT') {
      // The connection serves no peer whom the user controls, so nobody may be asked or admitted by it any more.
      this.close();
    }
  }

  @loggable({ withArguments: true })
  terminateRemoteControl(): void {
    const state = this.service.remoteControlState;
    if (state !== 'NONE') this.log.debug(`RemoteControlState: ${state}, initiate instance destruction`);
    this.service.videoScreenId = null;
    this.close();
  }

  pause(): void {
    if (this.service.remoteControlState === 'MASTER') this.service.instance?.pause();
  }

  tools(isVisible: boolean): void {
    this.service.isToolsVisible = isVisible;
  }

  private async connect(isAgain = false): Promise<void> {
    const { service } = this;
    if (service.instance || this.opening) return;
    const opening = new AbortController();
    this.opening = opening;
    try {
      service.instance = await service.create(this.window, opening.signal, isAgain);
      if (service.remoteControlState === 'REQUEST_SENT') service.instance.controlRequest(this.wantedPeer);
      else service.remoteControlState = 'CONNECTED';
    } catch (error) {
      if (opening.signal.aborted) return;
      this.log.error('The remote-control connection cannot be opened:', error);
      // Without the input service nobody can control it.
      if (error instanceof InputServiceError) service.videoScreenId = null;
      if (service.remoteControlState === 'REQUEST_SENT') service.error(error);
      else service.close();
    } finally {
      if (this.opening === opening) this.opening = undefined;
    }
  }

  private planReopening(): void {
    clearTimeout(this.reopening);
    if (this.service.videoScreenId === null) return;
    this.reopening = setTimeout(() => void this.connect(true), REOPENING_PAUSE_MS);
  }

  private loseLine(): void {
    this.stopOpening();
    this.service.disconnect();
  }

  private close(): void {
    this.stopOpening();
    this.service.close();
  }

  private stopOpening(): void {
    this.opening?.abort();
    this.opening = undefined;
  }
}
