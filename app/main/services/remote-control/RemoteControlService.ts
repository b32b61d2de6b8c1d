import type { AppWindow, DesktopRuntime, Display, Rect } from '../../../runtime/api';
import { RemoteControlCommand, type RemoteControlState } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { type ChannelLayer, sendToPage } from '../../shell/channels';
import { lazyInject, TYPES } from '../../shell/container';
import type { I18nService } from '../../shell/i18n/I18nService';
import { loggable } from '../../shell/logging/loggable';
import type { ServiceController } from '../service-controller/ServiceController';
import { InputServiceError } from './InputPipes';
import { letterboxed } from './letterboxed';
import { type ClientId, RemoteControlClient } from './RemoteControlClient';

/**
 * The state of this workstation. Nobody gets control of it without the user's Yes to that very request, and without a shared
 * display there is neither control nor a question about it.
 */
export class RemoteControlService {
  static readonly customWindowBarHeight = 32;

  @lazyInject(TYPES.Runtime) protected readonly runtime!: DesktopRuntime;
  @lazyInject(TYPES.Channels) private readonly channels!: ChannelLayer;
  @lazyInject(TYPES.PipePath) private readonly pipePath!: (name: string) => string;

  instance: RemoteControlClient | null = null;
  videoScreenId: string | null = null;
  /** Of the peer's shared screen, as the page reported it. */
  videoStatistics: unknown = null;
  /** What the page shows beside it, in the window's content: the title bar, and for some users a strip of services. */
  videoPlace = { left: 0, top: RemoteControlService.customWindowBarHeight };
  isToolsVisible = false;
  remoteControlState: RemoteControlState = 'NONE';
  /** Whatever has closed the connection: the line, the peer's No, or this user. */
  onClosed?: () => void;
  private window?: AppWindow;
  /** Open while the user is asked. */
  private question?: AbortController;

  constructor(
    private readonly platform: string,
    private readonly logger: Logger,
    protected readonly translations: I18nService,
    protected readonly serviceController: ServiceController,
  ) {
    logger.debug('RemoteControlService was initialized');
  }

  get isFeatureSupported(): boolean {
    return this.platform === 'win32';
  }

  get specificVideoScreen(): Display | null {
    return this.runtime.displays.all().find(({ id }) => String(id) === this.videoScreenId) ?? null;
  }

  /** `isAgain` when a connection that was lost is tried again, which must not ask the user for anything. */
  @loggable
  create(window: AppWindow, signal?: AbortSignal, _isAgain = false): Promise<RemoteControlClient> {
    this.window = window;
    return RemoteControlClient.create({
      logger: this.logger,
      channels: this.channels,
      pipePath: this.pipePath,
      renderWindow: window,
      signal,
      getScreenBounds: () => this.getScreenBounds(),
      getWindowBounds: () => this.getWindowBounds(),
      isAutoStart: () => this.getIsAutoStart(),
      isAutoPause: () => true,
      onError: (payload) => this.error(payload),
      onDisconnect: () => this.disconnect(),
      controlRequestHandle: (masterClientId) => this.request(masterClientId),
      controlResponseHandle: (accepted) => this.response(accepted),
      controlStopHandle: () => this.stop(),
      pairDisconnectHandle: () => this.pairDisconnect(),
    });
  }

  close(): void {
    this.question?.abort();
    this.remoteControlState = 'NONE';
    this.instance?.destruct();
    this.instance = null;
    this.onClosed?.();
  }

  getScreenBounds(): Rect | null {
    return this.specificVideoScreen?.bounds ?? null;
  }

  /** While it controls, the conference window fills all from its place on with the peer's screen. */
  getWindowBounds(): Rect | null {
    if (!this.window) return null;
    const { width, height } = Object(this.videoStatistics);
    const content = this.window.contentBounds();
    const { left, top } = this.videoPlace;
    const area = { width: content.width - left, height: content.height - top };
    return letterboxed({ width, height }, { x: content.x + left, y: content.y + top, ...area });
  }

  // Not logged: it is asked for every move of the mouse.
  getIsAutoStart(): boolean {
    return this.window?.state.isFocused === true && !this.isToolsVisible;
  }

  @loggable({ withArguments: true })
  error(payload: unknown): void {
    this.close();
    sendToPage(this.window?.contents, RemoteControlCommand.ERROR, payload);
  }

  /** The page would wait for the peer's answer for ever, or take a control that has ended for one that goes on. */
  @loggable
  disconnect(): void {
    const { remoteControlState: state } = this;
    if (state === 'REQUEST_SENT') {
      this.error(new Error('Server connection error'));
      return;
    }
    this.close();
    if (state === 'MASTER' || state === 'SLAVE') sendToPage(this.window?.contents, RemoteControlCommand.STOP);
  }

  @loggable({ withArguments: true })
  async request(_masterClientId: ClientId): Promise<boolean> {
    if (this.remoteControlState !== 'CONNECTED' || this.videoScreenId === null) return false;
    this.remoteControlState = 'RESPONSE_WAIT';
    this.question = new AbortController();
    const { signal } = this.question;
    const isAccepted = (await this.askForConsent(signal).catch((error) => this.logger.error(error))) === 0;
    // A Yes may have been pressed in the moment in which the request was over.
    if (signal.aborted) return false;
    this.remoteControlState = isAccepted ? 'SLAVE' : 'CONNECTED';
    if (isAccepted) sendToPage(this.window?.contents, RemoteControlCommand.START);
    return isAccepted;
  }

  @loggable({ withArguments: true })
  response(accepted: boolean): void {
    sendToPage(this.window?.contents, RemoteControlCommand.ACCEPTED, accepted);
    if (accepted) this.remoteControlState = 'MASTER';
    else this.close();
  }

  @loggable
  stop(): void {
    this.endControl();
  }

  @loggable
  pairDisconnect(): void {
    if (this.remoteControlState === 'REQUEST_SENT') this.error(new Error('The peer has left'));
    else this.endControl();
  }

  /** A workstation that shares its display stays connected, so that others can ask for it. */
  private endControl(): void {
    this.question?.abort();
    if (this.videoScreenId === null) this.close();
    else this.remoteControlState = 'CONNECTED';
    sendToPage(this.window?.contents, RemoteControlCommand.STOP);
  }

  private askForConsent(signal: AbortSignal): Promise<number> {
    const { t } = this.translations.i18n;
    return this.runtime.dialogs.message({
      parent: this.window,
      kind: 'info',
      title: t('remote-control'),
      message: t('remote-control-message'),
      detail: t('remote-control-detail'),
      buttons: [t('Yes'), t('No')],
      defaultButton: 1,
      cancelButton: 1,
      isUnasked: true,
      signal,
    });
  }

  protected refuse(window: AppWindow, message: string): Promise<never> {
    this.window = window;
    const title = this.translations.i18n.t('remote-control-error-title');
    this.runtime.dialogs
      .message({ kind: 'error', title, message, buttons: ['Ok'], isUnasked: true })
      .catch((error) => this.logger.error(error));
    return Promise.reject(new InputServiceError(message));
  }
}

export class WindowsRemoteControlService extends RemoteControlService {
  static readonly remoteControlServiceName = 'RemoteControlService';

  get isRemoteControlServiceExists(): boolean {
    return this.serviceController.isExists(WindowsRemoteControlService.remoteControlServiceName);
  }

  get isRemoteControlServiceNotRunning(): boolean {
    return !this.serviceController.isRunning(WindowsRemoteControlService.remoteControlServiceName);
  }

  override create(window: AppWindow, signal?: AbortSignal, isAgain = false): Promise<RemoteControlClient> {
    if (isAgain) return super.create(window, signal);
    if (!this.isRemoteControlServiceExists) {
      return this.refuse(window, this.translations.i18n.t('remote-control-windows-service-error-message'));
    }
    if (this.isRemoteControlServiceNotRunning) {
      this.serviceController.restart(WindowsRemoteControlService.remoteControlServiceName);
    }
    return super.create(window, signal);
  }
}

export class LinuxRemoteControlService extends RemoteControlService {}
export class DarwinRemoteControlService extends RemoteControlService {}
