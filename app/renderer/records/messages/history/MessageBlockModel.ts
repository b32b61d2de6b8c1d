/*
 * Gathers consecutive messages of one sender and reports on them to whoever listens to the block.
 * Records enter through addMessage, and the collection's own events turn into add:row or into the
 * end of the block. From construction until release the block is filed under its sender, which is
 * how a change in that person's data can find it.
 */
import { OwningCollection } from '../../living';
import { type BLOCK_TYPES, BlockModel } from '../BlockModel';
import { MessageModel } from '../model/MessageModel';
import { directionClassName } from '../model/templateData';
import { recordsByPerson, type ShownChange } from '../userChange';
import type { MessageRecord, MessageUser } from '../wire/MessageRecord';
import { type Placement, place } from './placement';

export interface SenderBlock {
  id?: string;
  type?: typeof BLOCK_TYPES.UNITED;
  direction?: number;
  userID?: string;
  user?: MessageUser;
  /** Of the message that opened the block; later ones do not move it. */
  lastMessageCreated?: number;
  isLastMessageMineForward?: boolean;
  messages?: OwningCollection<MessageModel>;
}

/** A run of one sender's messages, oldest first. It goes when its last message does. */
export class MessageBlockModel extends BlockModel<SenderBlock> {
  readonly messages = new OwningCollection<MessageModel>(undefined, { model: MessageModel });

  constructor(attributes: SenderBlock, options?: object) {
    super(attributes, options);
    const { messages } = this;
    this.set({ messages });
    this.listenTo(messages, {
      add: (message) => this.trigger('add:row', message),
      // Backbone sends update once a removal is complete, so the length is final here even when
      // several messages go together.
      update: () => messages.length === 0 && this.destroy(),
    });
    recordsByPerson.file(this, attributes.userID);
  }

  handleUserDataChange(change: ShownChange): void {
    // The user is merged into a new object because set compares old and new by value: an object
    // altered in place would raise no change event.
    if (change._id === this.get('userID')) this.set({ user: { ...this.get('user'), ...change.user } });
  }

  addMessage(record: MessageRecord, options: Placement = {}): MessageModel {
    return place(this.messages, record, { ...options, parse: true });
  }

  override toJSON() {
    const { direction, user } = this.attributes;
    const thumbnail = user?.avatar?.thumbnail?.nameOnServer;
    return {
      direction,
      directionClassName: directionClassName(direction),
      id: user?._id ?? '',
      avatar: thumbnail ? `user/${thumbnail}` : null,
    };
  }

  override release(): void {
    recordsByPerson.drop(this);
    this.messages.release();
    super.release();
  }
}
