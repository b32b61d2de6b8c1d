/*
 * Draws a month heading and, below it, an item view for each message added to the month's model.
 * The panel supplies the function that makes the items, so the same month serves both the full and
 * the compact list. It should be rendered before messages arrive, as they go into the list that
 * render creates.
 */
import { BaseView, View } from '../../../components/view';
import { dayjs } from '../../../core/formats';
import type { MediaMessageView } from '../../items/MediaMessageView';
import type { MediaGroupModel } from '../records/MediaGroupModel';
import type { MessageMediaModel } from '../records/MessageMediaModel';
import template from './GroupMediaListView.hbs';

/** One month of a list. It is made while its month is still empty, and goes with the last item. */
@View({ tagName: 'li', className: 'info-panel-item-media__month' })
export class GroupMediaListView extends BaseView<
  MediaGroupModel,
  { listClass: string; createItem(item: MessageMediaModel): MediaMessageView }
> {
  declare private items: Set<MediaMessageView>;

  initialize(): void {
    this.items = new Set();
    this.listenTo(this.model.messages, 'add', this.renderMessage);
    this.listenTo(this.model, 'destroy', () => this.remove());
  }

  render(): this {
    const month = dayjs(this.model.get('timestamp')).format('MMMM YYYY');
    this.el.id = `media-item-${this.model.id}`;
    this.el.innerHTML = template({ month, listClass: this.options.listClass });
    return this;
  }

  remove(): this {
    // The month leaves the page first, so its items are then taken down outside the document.
    this.el.remove();
    for (const item of this.items) item.remove();
    this.items.clear();
    return super.remove();
  }

  private renderMessage(model: MessageMediaModel, _month: unknown, { index = 0 }: { index?: number }): void {
    const item = this.options.createItem(model);
    this.items.add(item);
    const list = this.$('.js-media-messages')[0];
    // Among three items, index 1 puts the new one before the second; index 3 finds no child, and
    // null appends it.
    list?.insertBefore(item.render().el, list.children[index] ?? null);
  }
}
