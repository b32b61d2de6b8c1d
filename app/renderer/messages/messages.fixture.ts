/*
 * Supplies a chat and message rows that work without a dialog. `Rows` creates the models and
 * views, puts them into the given element and shares one chat and one selection among the message
 * views. `clear` disposes of the rows it keeps track of, while the chat stays with whoever holds
 * `Rows`.
 */
import Backbone from 'backbone';
import { CHAT_TYPES, MESSAGE_DIRECTION } from '../core/consts';
import { ChatModel } from '../records/chats';
import { MessageModel, type MessageRecord, ServiceMessageModel } from '../records/messages';
import { MessageView, ServiceMessageView } from '.';

export const OWN = { userID: 'anna', direction: MESSAGE_DIRECTION.OUTGOING };

/** A group of three that allows reactions, unless `fields` says otherwise. */
export function chatWith(fields: object = {}, room: object = {}): ChatModel {
  // `room` is merged over these settings, whereas a `room` inside `fields` would replace them
  // whole.
  const settings = { _id: 'weekly', name: 'Weekly', usersCount: 3, allowReactions: 1, userStatus: 0, ...room };
  return new ChatModel({ roomID: '3-weekly', chatId: 'weekly', chatType: CHAT_TYPES.ROOM, room: settings, ...fields });
}

/** Rows without a dialog around them: each `show` is one sender's block. */
export class Rows {
  readonly selection = new Backbone.Collection<MessageModel>();
  readonly views: MessageView[] = [];

  constructor(
    private readonly place: Element,
    readonly chat = chatWith(),
  ) {}

  /**
   * Asking for a first record rules out an empty block, so the view returned at the end exists.
   */
  show(first: MessageRecord, ...more: MessageRecord[]): MessageView {
    const list = this.place.appendChild(document.createElement('ul'));
    const views = [first, ...more].map((record) => {
      // A record counts as incoming unless it brings a direction of its own, as `OWN` does.
      const model = new MessageModel({ direction: MESSAGE_DIRECTION.INCOMING, ...record });
      return new MessageView({ model, chatModel: this.chat, selectedMessagesCollection: this.selection }).render();
    });
    list.append(...views.map(({ el }) => el));
    this.views.push(...views);
    return views[0] as MessageView;
  }

  /**
   * The view does not enter `views`, so `clear` merely takes its element off the page. Removing
   * the view and releasing its model is up to the caller.
   */
  announce(record: MessageRecord): ServiceMessageView {
    const view = new ServiceMessageView({ model: new ServiceMessageModel(record) }).render();
    this.place.append(view.el);
    return view;
  }

  clear(): void {
    // `splice(0)` empties the list while handing over its content, so a second call finds nothing
    // to release. Each view goes before its model.
    for (const view of this.views.splice(0)) view.remove().model.release();
    this.place.replaceChildren();
  }
}
