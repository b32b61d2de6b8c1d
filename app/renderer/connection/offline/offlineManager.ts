import { IpcEntryEvent } from '../../../shared/channels/names';
import { createEvents } from '../../core/bus';
import { hostIpc } from '../../core/host';

/** A line that is back sooner is worth no word. */
const LINE_PATIENCE_MS = 5000;

/** Follows the network state. The placeholders belong to the screens; this only shows and hides them. */
class OfflineManager {
  /** Raises "lost" once there is no connection, by whichever sign. */
  readonly events = createEvents();
  /** True while the page is offline. */
  showStatus = false;
  readonly dialogOffline = '.dialog-offline';
  readonly newDialogOffline = '.new-dialog-offline';
  readonly sidebarOffline = '.offline-loader-sidebar';
  readonly networkOffline = '.offline-network';
  readonly detailsInfoOffline = '.offline-details-info';
  lastErrorRequest: (() => void) | null = null;
  private isLineDown = false;
  private lineWait?: ReturnType<typeof setTimeout>;

  /** For the bars that say so. Without the realtime line, requests may still be answered. */
  get hasNoConnection(): boolean {
    return this.showStatus || this.isLineDown;
  }

  init(): void {
    this.stopListening();
    this.forgetRetries();
    if (document.readyState === 'complete') this.handleLoad();
    else window.addEventListener('load', this.handleLoad);
  }

  stopListening(): void {
    window.removeEventListener('load', this.handleLoad);
    window.removeEventListener('online', this.handleOnline);
    window.removeEventListener('offline', this.handleOffline);
  }

  forgetRetries(): void {
    this.lastErrorRequest = null;
  }

  // The handlers are bound: screens pass them on as callbacks.

  readonly handleLoad = (): void => {
    this.showStatus = !navigator.onLine;
    window.addEventListener('online', this.handleOnline);
    window.addEventListener('offline', this.handleOffline);
  };

  readonly handleOnline = (): void => {
    this.showStatus = false;
    this.handleDialog();
    this.handleSidebar();
    this.handleShowStatus();
    this.handleDetailsInfo();
    this.handleNewDialog();
    const { lastErrorRequest } = this;
    this.forgetRetries();
    lastErrorRequest?.();
    hostIpc.send(IpcEntryEvent.online);
  };

  readonly handleOffline = (): void => {
    this.lastErrorRequest = null;
    this.showStatus = true;
    this.handleShowStatus();
    this.events.trigger('lost');
    hostIpc.send(IpcEntryEvent.offline);
  };

  /** Whether the server has confirmed the login of the realtime line. */
  handleLine(isUp: boolean): void {
    const tell = (isDown: boolean) => {
      this.isLineDown = isDown;
      this.handleShowStatus();
      if (isDown) this.events.trigger('lost');
    };
    if (!isUp) {
      this.lineWait ??= setTimeout(() => tell(true), LINE_PATIENCE_MS);
      return;
    }
    clearTimeout(this.lineWait);
    this.lineWait = undefined;
    if (this.isLineDown) tell(false);
  }

  readonly handleSidebar = (listLength = 0): void => {
    if (listLength === 0) this.handleShowStatus(this.sidebarOffline);
  };

  readonly handleDialog = (): void => this.handleShowStatus(this.dialogOffline);

  readonly handleNewDialog = (): void => this.handleShowStatus(this.newDialogOffline);

  readonly handleDetailsInfo = (): void => this.handleShowStatus(this.detailsInfoOffline);

  readonly handleShowStatus = (selector: string = this.networkOffline): void => {
    const isShown = selector === this.networkOffline ? this.hasNoConnection : this.showStatus;
    for (const element of document.querySelectorAll<HTMLElement>(selector)) {
      element.style.display = isShown ? 'flex' : 'none';
    }
  };

  /** The handler, except that it does nothing and answers false while the page is offline. */
  checkOfflineDecorator<Receiver, Values extends unknown[], Result>(
    handler: (this: Receiver, ...values: Values) => Result,
  ): (this: Receiver, ...values: Values) => Result | false {
    const isOffline = () => this.showStatus;
    return function (...values) {
      return isOffline() ? false : handler.apply(this, values);
    };
  }
}

export const offlineManager = new OfflineManager();
