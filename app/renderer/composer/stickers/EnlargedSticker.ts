import { ONE_SECOND_DURATION_INTERVAL } from '../../core/consts';

const clamp = (value: number, limit: number) => Math.max(0, Math.min(value, limit));

/** The large picture beside a sticker on which the pointer has rested. */
export class EnlargedSticker {
  readonly el = Object.assign(document.createElement('img'), { className: 'stickers__preview', alt: '', hidden: true });
  private timer?: number;

  constructor(private readonly panel: HTMLElement) {}

  showSoon(picture: HTMLImageElement): void {
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.show(picture), ONE_SECOND_DURATION_INTERVAL);
  }

  /** On the way from one sticker to the next the picture stays, until that one takes its place. */
  leave(to?: EventTarget | null): void {
    clearTimeout(this.timer);
    if (!(to instanceof HTMLImageElement)) this.hide();
  }

  hide(): void {
    clearTimeout(this.timer);
    this.el.hidden = true;
  }

  private show(picture: HTMLImageElement): void {
    Object.assign(this.el, { src: picture.currentSrc, hidden: false });
    const size = this.el.offsetWidth;
    const room = this.panel.getBoundingClientRect();
    const item = picture.getBoundingClientRect();
    const left = item.right + size <= room.right ? item.right : item.left - size;
    const top = item.top - size <= room.top ? item.bottom : item.top - size;
    this.el.style.left = `${clamp(left - room.left, room.width - size)}px`;
    this.el.style.top = `${clamp(top - room.top, room.height - size)}px`;
  }
}
