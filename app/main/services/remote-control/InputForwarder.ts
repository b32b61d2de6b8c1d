import type { AppWindow, Rect } from '../../../runtime/api';
import { RemoteControlClientServiceEvent, RemoteControlSocket } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { sendToPage } from '../../shell/channels';
import type { InputPipes } from './InputPipes';
import { KeyCombinationObserver, PRESSED_CTRL, RELEASED_CTRL } from './KeyCombinationObserver';
import { Device, RemoteControlPipeMessage } from './RemoteControlPipeMessage';

const LEFT_BUTTON_DOWN = 513;

export interface ForwardingScene {
  logger: Logger;
  renderWindow: AppWindow;
  /** Where the peer's screen is shown on this one. */
  getWindowBounds(): Rect | null;
  /** Whether local input may start the forwarding, and whether it may pause it. */
  isAutoStart(): boolean;
  isAutoPause(): boolean;
}

/** The controlling side: decides which local input goes to the peer. A pause leaves no key pressed over there. */
export class InputForwarder {
  private isRunning = false;
  private readonly keyCombinationObserver = [PRESSED_CTRL, RELEASED_CTRL].map(
    (keys) => new KeyCombinationObserver(keys, () => this.pause()),
  );

  constructor(
    private readonly scene: ForwardingScene,
    private readonly pipes: InputPipes,
  ) {}

  handleRecord(record: RemoteControlPipeMessage): void {
    const rect = this.scene.getWindowBounds();
    if (!rect) return;
    if (this.isRunning ? this.scene.isAutoPause() : this.scene.isAutoStart()) this.examine(record, rect);
    if (this.isRunning) this.sendToPeer(record.device === Device.mouse ? record.normalisedIn(rect) : record);
  }

  start(): void {
    this.scene.logger.debug(`start(), #isRunning: ${this.isRunning}`);
    this.setRunning(true);
  }

  pause(): void {
    this.scene.logger.debug(`pause(), #isRunning: ${this.isRunning}`);
    if (!this.isRunning) return;
    this.setRunning(false);
    this.scene.logger.debug('#sendReleaseButtonsCommandToBackend()');
    this.sendToPeer(RemoteControlPipeMessage.release);
  }

  /** Control is over, so the peer is told nothing: it would take a command for a violation. */
  end(): void {
    for (const observer of this.keyCombinationObserver) observer.reset();
    this.setRunning(false);
  }

  private examine(record: RemoteControlPipeMessage, rect: Rect): void {
    if (record.device === Device.keyboard) {
      for (const observer of this.keyCombinationObserver) observer.handleKey(record.scancode, record.action);
    } else if (record.device !== Device.mouse) {
      this.scene.logger.error(`Unsupported device id: ${record.device}`);
    } else if (record.action === LEFT_BUTTON_DOWN) {
      if (record.isInside(rect)) this.start();
      else this.pause();
    }
  }

  private setRunning(isRunning: boolean): void {
    if (isRunning === this.isRunning) return;
    this.isRunning = isRunning;
    sendToPage(this.scene.renderWindow.contents, RemoteControlClientServiceEvent.runningStateChanged, isRunning);
    this.pipes.write(isRunning ? RemoteControlPipeMessage.running : RemoteControlPipeMessage.release);
  }

  private sendToPeer({ command }: RemoteControlPipeMessage): void {
    sendToPage(this.scene.renderWindow.contents, RemoteControlSocket.emitControlCommand, { command });
  }
}
