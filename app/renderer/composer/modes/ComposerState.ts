import { createEvents } from '../../core/bus';
import { type AnyChat, type ChatModel, targetChoice } from '../../records/chats';
import { MESSAGE_TYPE, type MessageModel } from '../../records/messages';
import { PendingAttachments } from '../attachments';
import { KEYBOARD_TYPES, type KeyboardType } from './keyboardTypes';
import type { TravellingComment } from './TravellingComment';

/** What the next send will do, besides sending the field's text. */
export interface Intent {
  replyMessage?: MessageModel;
  /** A reply or a forward waits beneath it. */
  edit?: MessageModel;
  /** What had put the field's text aside has been sent, and the field holds the next message. That leaves alone. */
  isNext?: boolean;
  forwardMessages: readonly MessageModel[];
  isHiddenLabel?: boolean;
  isHiddenNameSender?: boolean;
  /** Its mention stands in the field. */
  contact?: { _id: string; name?: string };
  /** The field's own text, for as long as it waits outside: an edit, a contact or words for other chats stand there. */
  markupBefore?: string;
  /** Beside the comment of a forward that has come stand words for this chat. They stay when it moves on. */
  hasOwnWords?: boolean;
  /** The field then holds nothing else. */
  comment?: TravellingComment;
  /** The targets of a forward or a share that began here are being chosen. What travels and where to, the choice knows. */
  isPicking?: boolean;
  /** The ticked chats. */
  chatsAllocated?: readonly ChatModel[];
}

export const NO_FORWARD_OR_SHARE = {
  forwardMessages: [],
  isHiddenLabel: false,
  isHiddenNameSender: false,
  markupBefore: undefined,
  hasOwnWords: false,
  comment: undefined,
  contact: undefined,
  isPicking: false,
} satisfies Intent;

/** As a mention names them. */
export function personOf(chat: AnyChat | undefined): { _id: string; name?: string } {
  const { _id = '', name } = chat?.get('userDetail') ?? chat?.get('user') ?? {};
  return { _id, name };
}

function messagesOf({ replyMessage, edit, forwardMessages }: Intent): MessageModel[] {
  return [replyMessage ?? [], edit ?? [], ...forwardMessages].flat();
}

/**
 * The mode is read off the intent and the attachments, so the two never disagree. Every message in here is the
 * composer's own copy, and is released when it leaves. `events` tells of every "change", and of "change:intent" unless
 * only attachments have come or gone.
 */
export class ComposerState {
  readonly events = createEvents();
  readonly attachments = new PendingAttachments();
  /**
   * A reader's composer only carries forwards and contacts out of the chat. What the user has written here waits outside
   * it: with other rights the chat gets another composer.
   */
  readonly isReadOnly: boolean;
  private own: Readonly<Intent> = NO_FORWARD_OR_SHARE;

  constructor(public chat: ChatModel) {
    this.isReadOnly = chat.isReadOnlyChat();
    this.attachments.on('update reset change', () => this.events.trigger('change'));
  }

  get roomID(): string {
    return this.chat.roomID ?? '';
  }

  get intent(): Readonly<Intent> {
    if (!this.own.isPicking) return this.own;
    const { forwardMessages, contactData, targets: chatsAllocated } = targetChoice;
    return { ...this.own, forwardMessages, contact: contactData && personOf(contactData), chatsAllocated };
  }

  get keyboardType(): KeyboardType {
    const { edit, isNext, contact, forwardMessages, isPicking, replyMessage } = this.intent;
    if (edit) return KEYBOARD_TYPES.EDIT;
    if (isNext) return KEYBOARD_TYPES.DEFAULT;
    if (contact) return KEYBOARD_TYPES.SHARE_CONTACT;
    if (isPicking) return KEYBOARD_TYPES.START_FORWARD;
    if (forwardMessages.length > 0) return KEYBOARD_TYPES.FORWARD;
    if (replyMessage) return KEYBOARD_TYPES.REPLY;
    return this.attachments.length > 0 ? KEYBOARD_TYPES.PREVIEW : KEYBOARD_TYPES.DEFAULT;
  }

  /** For words that leave alone. The field's own text and the files wait until they have. */
  get isBorrowed(): boolean {
    const { edit, isNext, contact, isPicking } = this.intent;
    return Boolean(edit || isNext || contact || isPicking);
  }

  /** What a borrowed field keeps waiting: text, files, a reply or a forward. */
  get hasAnythingAside(): boolean {
    const { markupBefore, replyMessage, forwardMessages } = this.intent;
    return Boolean(markupBefore || replyMessage) || this.attachments.length + forwardMessages.length > 0;
  }

  get replyTarget(): MessageModel | undefined {
    return this.keyboardType === KEYBOARD_TYPES.REPLY ? this.intent.replyMessage : undefined;
  }

  /** Whether the field's text is a caption. */
  get hasFiles(): boolean {
    const editedType = this.intent.edit?.get('type');
    return this.attachments.length > 0 || editedType === MESSAGE_TYPE.FILE || editedType === MESSAGE_TYPE.NERLODOCUMENT;
  }

  /** This chat if the user may write here. While targets are being chosen, the ticked chats and no other. */
  get targets(): readonly ChatModel[] {
    const { chatsAllocated } = this.intent;
    if (chatsAllocated) return chatsAllocated;
    return this.chat.isReadOnlyChat() ? [] : [this.chat];
  }

  update(changes: Partial<Intent>): void {
    const before = messagesOf(this.own);
    this.own = { ...this.own, ...changes };
    const after = messagesOf(this.own);
    for (const message of before) if (!after.includes(message)) message.off(null, null, this).release();
    for (const message of after) if (!before.includes(message)) this.follow(message);
    this.events.trigger('change:intent change');
  }

  dropAttachments(): void {
    this.attachments.remove([...this.attachments.models]);
  }

  release(): void {
    this.events.off();
    this.attachments.release();
    this.update({ ...NO_FORWARD_OR_SHARE, replyMessage: undefined, edit: undefined });
  }

  private follow(message: MessageModel): void {
    message.on('change:message change:user', () => this.events.trigger('change:intent'), this);
    message.on('destroy', () => this.events.trigger('destroy:message', message), this);
  }
}
