import { type ClientEvent, outbox } from '../../connection/socket';
import { pageReload } from '../../core/connectivity';
import type { MessageAttributes } from '../../records/messages';
import { localIdsIn, type Payload, withoutMessage } from './leavingEvent';

const ECHO_TIMEOUT_MS = 15_000;

/** The upload behind a file message. */
export interface Transfer {
  /** The file is on the server, and the payload names it. */
  readonly isDone: boolean;
  repeat(): void;
  /** The message is confirmed or deleted. */
  end(): void;
}

/** One message between the user's send and the server's echo. */
export class UnsentMessage {
  private echoTimer?: ReturnType<typeof setTimeout>;
  private readonly holdReload = pageReload.createHold();

  constructor(
    public socket: Payload,
    public local: MessageAttributes,
    readonly transfer?: Transfer,
  ) {
    // After a reload the file would go up from its first byte again.
    this.holdReload(Boolean(transfer));
  }

  get lacksFile(): boolean {
    return this.transfer?.isDone === false;
  }

  get isInOutbox(): boolean {
    return outbox.has(this.isOwnEvent);
  }

  /** No echo reaches a page that has reloaded, so the reload waits as well. */
  awaitEcho(onSilence: () => void): void {
    clearTimeout(this.echoTimer);
    this.holdReload(true);
    this.echoTimer = setTimeout(() => {
      onSilence();
      this.stopWaiting();
    }, ECHO_TIMEOUT_MS);
  }

  /** Whatever has not left by now never does. */
  withdraw(): void {
    outbox.remove(this.isOwnEvent, (event) => withoutMessage(event, this.socket.localID));
    this.release();
  }

  release(): void {
    this.stopWaiting();
    this.transfer?.end();
  }

  private stopWaiting(): void {
    clearTimeout(this.echoTimer);
    this.holdReload(false);
  }

  private readonly isOwnEvent = (event: ClientEvent): boolean => localIdsIn(event).includes(this.socket.localID);
}
