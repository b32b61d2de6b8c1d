import type Backbone from 'backbone';
import { BaseView, controlText, fill } from '../../components/view';
import { asRecord } from '../../connection/session';
import {
  type ChatAttributes,
  type ChatModel,
  findListedChat,
  type GlobalSearchModel,
  targetChoice,
  toLastMessage,
} from '../../records/chats';
import tick from './searchTick.hbs';

export const ROW_DEFAULTS = {
  tagName: 'li',
  className: 'contacts-list__item',
  attributes: { tabindex: 0 },
  events: { mousedown: 'leaveFocus', click: 'onClick', keydown: 'handleKey' },
};

/** What every kind of hit tells of its chat. */
export function chatFactsOf(hit: Backbone.Model): ChatAttributes {
  const { lastMessage } = asRecord(hit.get('history_docs'));
  return {
    isActive: false,
    lastReadMessageId: hit.get('lastReadMessageId'),
    lastMessage: lastMessage ? toLastMessage(lastMessage) : undefined,
  };
}

/**
 * A hit, drawn from a chat record of its own that follows the server. The chats page marks that record as open,
 * and takes the mark away when another chat or message is opened.
 */
export abstract class SearchRowView<Options = unknown> extends BaseView<
  Backbone.Model,
  Options & { searchModel: GlobalSearchModel }
> {
  declare chatModel: ChatModel;

  /** Has the chats page open what was found. */
  protected abstract select(): void;

  protected abstract createChat(): ChatModel;

  protected abstract draw(): string;

  initialize(): void {
    this.chatModel = this.createChat();
    this.listenTo(this.chatModel, 'change', this.render);
    this.listenTo(this.model, 'destroy', () => this.remove());
    this.listenTo(targetChoice.events, 'begin change end', this.render);
  }

  render(): this {
    const isActive = Boolean(this.chatModel.get('isActive'));
    this.el.classList.toggle('contacts-list__item--active', isActive);
    this.el.ariaCurrent = isActive ? 'true' : null;
    fill(this.el, this.drawTick() + this.draw());
    return this;
  }

  /** Whoever ticks one hit goes on with the next name. */
  leaveFocus(event: JQuery.MouseDownEvent): void {
    if (targetChoice.hasPanelSelected) event.preventDefault();
  }

  onClick(event?: JQuery.ClickEvent): void {
    // The box shows what the choice knows, and never a state of its own.
    event?.preventDefault();
    if (targetChoice.hasPanelSelected) targetChoice.toggle(this.chatModel);
    else this.select();
  }

  handleKey(event: JQuery.KeyDownEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    this.onClick();
  }

  remove(options?: unknown): this {
    this.chatModel.release();
    return super.remove(options);
  }

  private drawTick(): string {
    if (!targetChoice.isOn) return '';
    const chat = findListedChat(this.chatModel.roomID ?? '') ?? this.chatModel;
    return tick({
      isUnfit: !chat.canWrite(),
      isTicking: targetChoice.hasPanelSelected,
      isTicked: targetChoice.isTicked(chat),
      label: controlText('select'),
    });
  }

  protected get searchStr(): string {
    return this.options.searchModel.get('searchStr') ?? '';
  }
}
