import type Backbone from 'backbone';
import { CHAT_RENDER_DIRECTION } from '../../../core/consts';
import { BaseView } from '../../view';
import { ChipComponent } from './ChipComponent';
import type { ChipModel } from './ChipModel';

/** A batch of additions leads to one observation, after the last of them. */
const OBSERVE_DELAY_MS = 100;

/** Measured: a hundred chips at once, as "Select all" adds them, would hold the page up for several frames. */
const CHIPS_PER_FRAME = 20;

interface Addition {
  item: Backbone.Model;
  options?: { direction?: string };
}

/** The selected items of a picker as chips, on an element that the owner passes as `el`. */
export class ChipListComponent extends BaseView<ChipModel> {
  declare private isShown: boolean;
  declare private observer?: IntersectionObserver;
  declare private observeTimer?: number;
  /** Items whose chips come with the next frames. */
  declare private waiting: Addition[];
  declare private roomInFrame: number;
  declare private frame?: number;
  declare private newest?: Element;

  render(): this {
    this.stopListening();
    this.stopObserving();
    this.stopWaiting();
    this.removeSubviews();
    this.$el.empty().addClass('component-ui component-ui__chip-list');
    this.observer = new IntersectionObserver((entries) => this.handleIntersection(entries), { threshold: 0.5 });

    const { items } = this.model;
    if (!items?.length) {
      this.isShown = false;
      this.$el.hide();
    }
    if (!items) return this;
    for (const item of items.models) this.welcome({ item });
    this.listenTo(items, 'add', (item, _items, options) => this.welcome({ item, options }));
    this.listenTo(items, 'remove', () => items.length === 0 && this.hideList());
    return this;
  }

  remove(options?: unknown): this {
    this.stopObserving();
    this.stopWaiting();
    this.$el.stop(true);
    return super.remove(options);
  }

  private welcome(addition: Addition): void {
    this.waiting.push(addition);
    this.addWaiting();
  }

  private addWaiting(): void {
    for (const addition of this.waiting.splice(0, this.roomInFrame)) {
      this.roomInFrame--;
      if (this.model.items?.includes(addition.item)) this.addChip(addition);
    }
    this.frame ??= requestAnimationFrame(() => {
      this.frame = undefined;
      // One alone is the user's own pick. Whoever takes everybody at once has no newest one to look for.
      if (this.roomInFrame === CHIPS_PER_FRAME - 1) this.newest?.scrollIntoView({ block: 'nearest' });
      this.roomInFrame = CHIPS_PER_FRAME;
      if (this.waiting.length > 0) this.addWaiting();
    });
  }

  private addChip({ item, options }: Addition): void {
    const chip = new ChipComponent({ model: item, chipListModel: this.model });
    this.removeSubview(item.cid);
    this.setSubview(item.cid, chip);
    this.newest = chip.el;
    if (options?.direction === CHAT_RENDER_DIRECTION.PREPEND) this.$el.prepend(chip.render().el);
    else this.$el.append(chip.render().el);
    this.showList();

    clearTimeout(this.observeTimer);
    this.observeTimer = window.setTimeout(() => {
      if (this.el.lastElementChild) this.observer?.observe(this.el.lastElementChild);
    }, OBSERVE_DELAY_MS);
  }

  private handleIntersection(entries: IntersectionObserverEntry[]): void {
    for (const { target, intersectionRatio } of entries) {
      if (intersectionRatio < 0.5) continue;
      this.observer?.unobserve(target);
      this.model.handleChipIntersection();
    }
  }

  private showList(): void {
    if (this.isShown) return;
    this.isShown = true;
    this.$el.stop(true, true).css('display', 'grid').hide().slideDown('fast');
  }

  private hideList(): void {
    this.isShown = false;
    this.$el.stop(true, true).slideUp('fast');
  }

  private stopWaiting(): void {
    cancelAnimationFrame(this.frame ?? 0);
    this.frame = undefined;
    this.waiting = [];
    this.roomInFrame = CHIPS_PER_FRAME;
  }

  private stopObserving(): void {
    clearTimeout(this.observeTimer);
    this.observer?.disconnect();
  }
}
