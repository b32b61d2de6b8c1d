import { takeFocus } from '../../components/focus';
import { PopoverView } from '../../components/overlay';
import { claimKey } from '../../components/view';
import { APP_EVENTS, channel } from '../../core/bus';
import { StickersCollection } from './StickersCollection';
import type { StickersParent, StickersView } from './StickersView';

const FADE_IN_MS = 100;
const FADE_OUT_MS = 500;
const LINGER_MS = 500;

interface StickerPanelOptions {
  parent: StickersParent;
  /** While it is disabled, the panel does not open. */
  button: HTMLButtonElement;
}

/** Opens the emoji and sticker panel above its button. The panel, and its table of emoji, load at the first opening. */
export class StickerPanel {
  private shown?: { popover: PopoverView; view: StickersView };
  private whileOpen?: AbortController;
  private closeTimer?: number;
  private areStickersDisabled = false;
  private readonly listening = new AbortController();

  constructor(private readonly options: StickerPanelOptions) {
    const { button } = options;
    const { signal } = this.listening;
    const openAtMovement = () => void this.open();
    this.followPointer(button, () => {
      clearTimeout(this.closeTimer);
      // The composer may have come to lie under a resting pointer, as after a selection. Nobody asked for the panel then.
      button.addEventListener('mousemove', openAtMovement, { signal, once: true });
    });
    // A click without a count comes from the keyboard. One by the pointer finds the panel open already.
    button.addEventListener('click', ({ detail }) => void this.open({ takesFocus: detail === 0 }), { signal });
  }

  async open({ takesFocus = false } = {}): Promise<void> {
    clearTimeout(this.closeTimer);
    if (this.options.button.disabled) return;
    if (!StickersCollection.fetched) StickersCollection.fetch();
    const { signal } = this.whileOpen ?? this.beginOpening();
    const { StickersView } = await import('./StickersView');
    if (signal.aborted) return;

    this.shown ??= this.build(new StickersView({ parent: this.options.parent }));
    this.shown.popover.show(this.options.button, FADE_IN_MS);
    if (takesFocus) this.shown.view.enter(this.options.button);
  }

  close({ fades = true } = {}): void {
    clearTimeout(this.closeTimer);
    const panel = this.shown?.view.el;
    if (panel?.contains(document.activeElement)) takeFocus(this.options.button, { from: panel });
    this.whileOpen?.abort();
    this.shown?.popover.hide(fades ? FADE_OUT_MS : 0);
  }

  /** A sticker is a message of its own, so none can be chosen while files wait or a caption is being edited. */
  setStickersDisabled(areDisabled: boolean): void {
    if (areDisabled === this.areStickersDisabled) return;
    this.areStickersDisabled = areDisabled;
    this.shown?.view.setStickersDisabled(areDisabled);
    if (areDisabled) channel('chats-channel').trigger(APP_EVENTS.SELECT_EMOJI_TAB);
  }

  remove(): void {
    this.close({ fades: false });
    this.listening.abort();
    this.shown?.popover.remove();
  }

  private build(view: StickersView) {
    const popover = new PopoverView({ subview: view, padding: 10 });
    document.getElementById('popover-wrapper')?.append(popover.render().el);
    view.setStickersDisabled(this.areStickersDisabled);
    this.followPointer(popover.el, () => clearTimeout(this.closeTimer));
    return { popover, view };
  }

  private followPointer(element: HTMLElement, onEnter: () => void): void {
    const { signal } = this.listening;
    const closeSoon = () => {
      clearTimeout(this.closeTimer);
      this.closeTimer = window.setTimeout(() => this.close(), LINGER_MS);
    };
    element.addEventListener('mouseenter', onEnter, { signal });
    element.addEventListener('mouseleave', closeSoon, { signal });
  }

  private beginOpening(): AbortController {
    const { button } = this.options;
    const opening = new AbortController();
    const { signal } = opening;
    const closeAtOnce = () => this.close({ fades: false });
    const closeIfOutside = ({ target }: MouseEvent) => {
      if (![button, this.shown?.view.el].some((element) => element?.contains(target as Node))) closeAtOnce();
    };
    const mark = (isOpen: boolean) => {
      button.ariaExpanded = String(isOpen);
      button.querySelector('svg')?.classList.toggle('svg-icon__stickers--active', isOpen);
    };

    const escapeKey = claimKey('escape', 'stickers', closeAtOnce);
    document.addEventListener('mousedown', closeIfOutside, { signal });
    window.addEventListener('resize', closeAtOnce, { signal });
    mark(true);
    signal.addEventListener('abort', () => {
      escapeKey.release();
      mark(false);
      this.whileOpen = undefined;
    });
    this.whileOpen = opening;
    return opening;
  }
}
