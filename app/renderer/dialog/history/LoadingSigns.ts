import { takeFocus } from '../../components/focus';
import { offlineManager } from '../../connection/offline';

/** A chat that opens sooner shows no loader: it would only flash. */
const PATIENCE_MS = 500;

/**
 * What stands in for the messages that are still to come: a loader while an older page is on its way, and in an opening chat
 * nothing at first, then the loader, and after a failure another try. The return of the network is one by itself.
 */
export class LoadingSigns {
  private readonly loader: HTMLElement;
  private readonly failure: HTMLElement;
  private phase: 'opening' | 'failed' | 'open' = 'opening';
  private timer?: number;

  constructor(
    private readonly area: HTMLElement,
    openAgain: () => void,
    signal: AbortSignal,
  ) {
    this.loader = area.querySelector('#preloader-contact') as HTMLElement;
    this.failure = area.querySelector('.js-opening-failed') as HTMLElement;
    const showTry = () => {
      this.show(this.loader);
      openAgain();
    };
    this.failure.querySelector('button')?.addEventListener('click', showTry, { signal });
    signal.addEventListener('abort', () => clearTimeout(this.timer));
    // The socket may not have noticed that the network was away.
    window.addEventListener('online', () => this.phase === 'failed' && showTry(), { signal });
  }

  /** Something that the chat needs before it opens has been asked for. A failure stays in view until the loader comes. */
  wait(): void {
    this.phase = 'opening';
    if (this.loader.hidden) this.timer ??= window.setTimeout(() => this.show(this.loader), PATIENCE_MS);
  }

  /** The offline loader comes by itself. */
  fail(willTryAgain: boolean): void {
    if (willTryAgain) {
      this.wait();
    } else {
      this.phase = 'failed';
      this.show(offlineManager.showStatus ? undefined : this.failure);
    }
  }

  stop(): void {
    this.phase = 'open';
    this.show();
  }

  followPaging(isWaitedFor: boolean): void {
    if (this.phase === 'open') this.loader.hidden = !isWaitedFor;
  }

  private show(sign?: HTMLElement): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const hadFocus = this.failure.contains(document.activeElement);
    for (const each of [this.loader, this.failure]) each.hidden = each !== sign;
    if (hadFocus && this.failure.hidden) takeFocus(this.area.querySelector('.dialog-chat'), { preventScroll: true });
  }
}
