import { BaseView, redrawEachDay, View } from '../../components/view';
import { formatChatBlockDay } from '../../core/helpers';
import type { MessageDayModel } from '../../records/messages';
import template from './ChatBlockView.hbs';
import './blocks.css';

export const dayTitle = (day: MessageDayModel) => formatChatBlockDay(day.attributes.timestamp ?? 0);

/** One day: its date, and the place for those of its blocks that are near the view. */
@View({ className: 'dialog-chat__block chat-block' })
export class ChatBlockView extends BaseView<MessageDayModel> {
  declare holder: HTMLElement;

  /** On 1 January the days of the year that has ended get their year. */
  initialize(): void {
    redrawEachDay(this, () => this.$('.chat-block__day-item').first().text(dayTitle(this.model)));
  }

  render(): this {
    this.el.id = `chat-block-${this.model.id}`;
    this.el.innerHTML = template({ title: dayTitle(this.model) });
    this.holder = this.el.lastElementChild as HTMLElement;
    return this;
  }
}
