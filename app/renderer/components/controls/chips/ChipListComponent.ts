import type Backbone from 'backbone';
import { CHAT_RENDER_DIRECTION } from '../../../core/consts';
import { BaseView } from '../../view';
import { ChipComponent } from './ChipComponent';
import type { ChipModel } from './ChipModel';

/** A batch of additions leads to one observation, after the last of them. */
const OBSERVE_DELAY_MS = 100;

/** The selected items of a picker as chips, on an element that the owner passes as `el`. */
export class ChipListComponent extends BaseView<ChipModel> {
  declare private isShown: boolean;
  declare private observer?: IntersectionObserver;
  declare private observeTimer?: number;

  render(): this {
    this.stopListening();
    this.stopObserving();
    this.removeSubviews();
    this.$el.empty().addClass('component-ui component-ui__chip-list');
    this.observer = new IntersectionObserver((entries) => this.handleIntersection(entries), { threshold: 0.5 });

    const { items } = this.model;
    if (!items?.length) {
      this.isShown = false;
      this.$el.hide();
    }
    if (!items) return this;
    for (const item of items.models) this.addChip(item);
    this.listenTo(items, 'add', (item, _items, options) => this.addChip(item, options));
    this.listenTo(items, 'remove', () => items.length === 0 && this.hideList());
    return this;
  }

  remove(options?: unknown): this {
    this.stopObserving();
    this.$el.stop(true);
    return super.remove(options);
  }

  private addChip(item: Backbone.Model, options?: { direction?: string }): void {
    const chip = new ChipComponent({ model: item, chipListModel: this.model });
    this.removeSubview(item.cid);
    this.setSubview(item.cid, chip);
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

  private stopObserving(): void {
    clearTimeout(this.observeTimer);
    this.observer?.disconnect();
  }
}
