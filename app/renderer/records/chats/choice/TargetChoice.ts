import Backbone from 'backbone';
import { APP_EVENTS, channel, createEvents, eventBus } from '../../../core/bus';
import { route } from '../../living';
import { copyOf, type MessageModel } from '../../messages';
import { findListedChat } from '../current/getChatModelById';
import type { AnyChat } from '../record/BaseChatModel';
import type { ChatModel } from '../record/ChatModel';

export type ForwardedMessages = Backbone.Collection<MessageModel> | MessageModel[];

/** What the user has decided for a forward in the chat that it leaves. */
interface ForwardTerms {
  isHiddenLabel?: boolean;
  isHiddenNameSender?: boolean;
  /** The chat whose draft the comment is until it has been sent. */
  home?: ChatModel;
}

export interface ForwardRequest extends ForwardTerms {
  forwardMessages: readonly MessageModel[];
  draftText: string;
}

export interface TickedChats {
  selectedChatsCollection: Backbone.Collection<ChatModel>;
  hasPanelSelected: boolean;
}

/** "handedOver": the picked chat's composer has it. "refused": the picked chat takes none. */
export type ChoiceEnd = 'handedOver' | 'refused' | 'cancelled';

const AGREED_NAMES = {
  forward: {
    change: APP_EVENTS.MESSAGE_FORWARD_MULTIPLE_CHOICE,
    finish: APP_EVENTS.MESSAGE_FORWARD_FINISH,
    cancel: APP_EVENTS.MESSAGE_FORWARD_CANCEL,
  },
  share: {
    change: APP_EVENTS.CONTACT_SHARE_MULTIPLE_CHOICE,
    finish: APP_EVENTS.CONTACT_SHARE_FINISH,
    cancel: APP_EVENTS.CONTACT_SHARE_CANCEL,
  },
};

const chats = channel('chats-channel');

/** What a search has found knows less of its chat than the list does. */
const asListed = (chat: ChatModel) => findListedChat(chat.roomID ?? '') ?? chat;

/**
 * Where forwarded messages or a shared contact go. The user picks one chat, whose composer then takes them, or ticks
 * several and sends from where the choice began. Nothing leaves for a chat that is not among the `targets`.
 *
 * `events` tells of "begin", "change" and "end", the last with a `ChoiceEnd`; what travelled can still be read then.
 * "chats-channel" is told the same by the agreed names, and those of a start, a finish and a cancel are heard there too.
 */
class TargetChoice {
  readonly events = createEvents();
  /** The choice's own copies. A message that is deleted meanwhile goes. */
  forwardMessages: readonly MessageModel[] = [];
  contactData?: AnyChat;
  /** What was written for them, taken out of the chat that is left for the picked one. */
  draftText = '';
  /** The composer gives them along with that text. */
  terms: ForwardTerms = {};
  /** Several chats are being ticked. */
  hasPanelSelected = false;
  private readonly selectedChatsCollection = new Backbone.Collection<ChatModel>();
  private kind?: keyof typeof AGREED_NAMES;

  constructor() {
    // Not only by a click: a chat that is deleted takes its record out by itself.
    this.selectedChatsCollection.on('update', () => this.handleChatsSelection());
  }

  /** Answers the way to stop. */
  start(): () => void {
    const stops = [
      route(chats, {
        [APP_EVENTS.MESSAGE_FORWARD_START]: (messages) => this.beginForward(messages),
        [APP_EVENTS.MESSAGE_FORWARD_CANCEL]: () => this.isForwarding && this.end('cancelled'),
        [APP_EVENTS.MESSAGE_FORWARD_FINISH]: () => this.isForwarding && this.end('refused'),
        [APP_EVENTS.CONTACT_SHARE_START]: (contact) => this.beginShare(contact),
        [APP_EVENTS.CONTACT_SHARE_CANCEL]: () => this.isContactSharing && this.end('cancelled'),
        [APP_EVENTS.CONTACT_SHARE_FINISH]: () => this.isContactSharing && this.end('refused'),
      }),
      route(eventBus, { [APP_EVENTS.DELETE_ROOM]: (room?: { roomID?: string }) => this.forgetRoom(room?.roomID) }),
      () => this.cancel(),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  get isOn(): boolean {
    return this.kind !== undefined;
  }

  get isForwarding(): boolean {
    return this.kind === 'forward';
  }

  get isContactSharing(): boolean {
    return this.kind === 'share';
  }

  /** The ticked chats that can be written into, in the order of their ticking and as the chat list knows them. */
  get targets(): ChatModel[] {
    return this.selectedChatsCollection.map(asListed).filter((chat) => chat.canWrite());
  }

  /** By room: a chat has one record in the list, and others in the results of a search. */
  isTicked({ roomID }: ChatModel): boolean {
    return this.ticked(roomID) !== undefined;
  }

  toggle(chat: ChatModel): void {
    const ticked = this.ticked(chat.roomID);
    if (ticked) this.selectedChatsCollection.remove(ticked);
    else if (this.hasPanelSelected && asListed(chat).canWrite()) this.selectedChatsCollection.add(chat);
  }

  /** Either way no chat is ticked afterwards. */
  switchSeveral(isOn: boolean): void {
    if (isOn === this.hasPanelSelected || (isOn && !this.isOn)) return;
    this.selectedChatsCollection.reset();
    this.hasPanelSelected = isOn;
    this.handleChatsSelection();
  }

  /** Before the composer that holds it goes. */
  takeDraftText(): void {
    if (this.isOn) this.draftText = chats.request(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT) ?? '';
  }

  /** To the composer of the chat that is open now. */
  handOver(): void {
    const { forwardMessages, contactData, draftText, terms } = this;
    if (this.isForwarding) chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { ...terms, forwardMessages, draftText });
    if (this.isContactSharing && contactData) chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, contactData, draftText);
    this.endAndTell('handedOver');
  }

  refuse(): void {
    this.endAndTell('refused');
  }

  cancel(): void {
    this.endAndTell('cancelled');
  }

  private beginForward(messages: ForwardedMessages): void {
    const copies = (Array.isArray(messages) ? messages : messages.models).map(copyOf);
    this.cancel();
    for (const copy of copies)
      copy.on({ destroy: () => this.forgetMessage(copy), 'change:user': () => this.events.trigger('change') });
    Object.assign(this, { kind: 'forward', forwardMessages: copies, draftText: '', terms: {} });
    this.events.trigger('begin');
  }

  private beginShare(contactData: AnyChat): void {
    this.cancel();
    Object.assign(this, { kind: 'share', contactData, draftText: '' });
    this.events.trigger('begin');
  }

  private endAndTell(outcome: ChoiceEnd): void {
    if (!this.kind) return;
    const { finish, cancel } = AGREED_NAMES[this.kind];
    this.end(outcome);
    chats.trigger(outcome === 'cancelled' ? cancel : finish);
  }

  private end(outcome: ChoiceEnd): void {
    this.switchSeveral(false);
    this.kind = undefined;
    this.events.trigger('end', outcome);
    for (const message of this.forwardMessages) message.off().release();
    this.forwardMessages = [];
    this.contactData = undefined;
  }

  private handleChatsSelection(): void {
    const { selectedChatsCollection, hasPanelSelected, kind } = this;
    this.events.trigger('change');
    if (kind) chats.trigger(AGREED_NAMES[kind].change, { selectedChatsCollection, hasPanelSelected });
  }

  private ticked(roomID: string | null | undefined): ChatModel | undefined {
    return this.selectedChatsCollection.find((chat) => chat.roomID === roomID);
  }

  private forgetRoom(roomID?: string): void {
    const chat = this.ticked(roomID);
    if (chat) this.toggle(chat);
  }

  private forgetMessage(message: MessageModel): void {
    message.off().release();
    this.forwardMessages = this.forwardMessages.filter((other) => other !== message);
    if (this.forwardMessages.length > 0) this.events.trigger('change');
    else this.cancel();
  }
}

export const targetChoice = new TargetChoice();
