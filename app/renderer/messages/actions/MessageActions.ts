import type { BaseView } from '../../components/view';
import { socketIOManager } from '../../connection/socket';
import { callPhoneNumber, openContactDetails } from '../../contacts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CHAT_TYPES, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import {
  copyMessageText,
  downloadMessageFile,
  goToMessageInChat,
  goToSourceMessage,
  lendAsCollection,
  MessagePinModalStore,
  MessageUnpinModalStore,
  repeatMessage,
  requestEdit,
  requestForward,
  requestReply,
  startDeleteMessage,
} from '../../message-actions';
import { MessageDetailsModal } from '../../reactions';
import type { ChatModel } from '../../records/chats';
import {
  MESSAGE_TYPE,
  type MessageModel,
  type ReadingDetails,
  setSearchDialogMessageInitialized,
} from '../../records/messages';
import type { MessageSelection, RowOptions } from '../bubble/RowOptions';

const DETAILS = 'message-details-root';

type Row = Pick<BaseView, 'addComponentSubview' | 'removeComponentSubview'> & { selectMessage(): void };

/** All that can be done to one message of the open chat, by a click on its bubble or from its menu. */
export class MessageActions {
  readonly model: MessageModel;
  readonly chat: ChatModel;
  readonly selection: MessageSelection;

  constructor(
    options: RowOptions,
    private readonly row: Row,
  ) {
    this.model = options.model;
    this.chat = options.chatModel;
    this.selection = options.selectedMessagesCollection;
  }

  selectMessage(): void {
    this.row.selectMessage();
  }

  replyMessage(): void {
    requestReply(this.model);
  }

  editMessage(): void {
    requestEdit(this.model);
  }

  forwardMessage(): void {
    requestForward([this.model]);
  }

  personalMessage(): void {
    lendAsCollection([this.model], (list) => eventBus.trigger(APP_EVENTS.MESSAGE_SEND_PERSONAL_CHAT, list));
  }

  copyMessage(): Promise<void> {
    return copyMessageText(this.model);
  }

  downloadFile(): void {
    downloadMessageFile(this.model);
  }

  deleteMessage(): void {
    startDeleteMessage(this.model);
  }

  onGoToMessage(): void {
    const quotedId = this.model.get('repliedMessageId');
    if (quotedId) goToMessageInChat(quotedId);
  }

  onGoToDesiredMessage(): void {
    goToSourceMessage(this.model);
  }

  showProfilePopup(userId: string | undefined): void {
    if (userId) eventBus.trigger(APP_EVENTS.APP_USER_PROFILE_MODAL, userId);
  }

  handleMentionClick(mention: HTMLElement): void {
    const name = mention.textContent?.slice(1);
    this.showProfilePopup(mention.dataset.userid ?? this.chat.chatUsers?.findWhere({ name })?.get('_id'));
  }

  /** An older server searches no single chat. */
  handleHashTagClick(tag: HTMLElement): void {
    if (!compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_SEARCH_MESSAGES_IN_DIALOG)) return;
    const { chatType = CHAT_TYPES.PRIVATE, roomID: roomId = '', chatId = '' } = this.chat.attributes;
    setSearchDialogMessageInitialized(true, tag.textContent ?? '', { chatType, roomId, _id: chatId });
  }

  handlePhoneCall(): void {
    const phone = this.model.toJSON().vcard?.phones[0];
    if (phone) callPhoneNumber(phone.number);
  }

  showContactModal(): void {
    const { vcard } = this.model.toJSON();
    if (vcard) openContactDetails({ vcard });
  }

  repeatMessage(): void {
    repeatMessage(this.model);
  }

  pinMessage(): void {
    MessagePinModalStore.getState().open({ id: String(this.model.id), created: Number(this.model.get('created')) });
  }

  unpinMessage(): void {
    const isPinnedForAll = Boolean(this.model.get('pinnedForAll'));
    MessageUnpinModalStore.getState().open({ id: String(this.model.id), isPinnedForAll });
  }

  getMessageDetails(): ReadingDetails {
    return this.model.getMessageDetails(this.chat.getUsersCount() ?? 0, Number(this.chat.get('chatType')));
  }

  /** Who has read the message, and who has reacted to it. */
  detailMessage(): void {
    const { isUserSingleInChat, isSeenByFeatureAvailable } = this.getMessageDetails();
    const { isViewReactionsAvailable: isReactionsAvailable } = this.getReactionsAvailabilityFeatures();
    const isSeenByAvailable = this.model.getIsMine() && !isUserSingleInChat && isSeenByFeatureAvailable;
    if (!isSeenByAvailable && !isReactionsAvailable) return;

    const { _id: messageId = '', reactions, seenByCount } = this.model.attributes;
    const onClose = () => this.row.removeComponentSubview(DETAILS);
    this.row.addComponentSubview(DETAILS, {
      component: MessageDetailsModal,
      props: { isOpen: true, onClose, messageId, reactions, seenByCount, isSeenByAvailable, isReactionsAvailable },
      // Not in the row: the modal outlives a redraw, and its clicks select nothing.
      container: document.createElement('div'),
    });
  }

  readonly addReaction = (reactionId: string, messageId: string) => this.react('add_reaction', reactionId, messageId);

  readonly removeReaction = (reactionId: string, messageId: string) =>
    this.react('delete_reaction', reactionId, messageId);

  getReactionsAvailabilityFeatures() {
    const isOffered = compareAvailabilityFeatures(MIN_SERVER_VERSION.REACTIONS);
    const chatType = this.chat.getChatType();
    const hasMembers = chatType === CHAT_TYPES.ROOM || chatType === CHAT_TYPES.CHANNEL;
    const isAllowed = hasMembers ? this.chat.getAllowReactions() : this.isChatOfOneOrTwo();
    return {
      isSetReactionsAllowed: isOffered && Boolean(isAllowed),
      isViewReactionsAvailable:
        isOffered && chatType === CHAT_TYPES.ROOM && Boolean(this.model.get('reactions')?.length),
    };
  }

  isPinMessageAvailable(): boolean {
    if (!compareAvailabilityFeatures(MIN_SERVER_VERSION.PIN_MESSAGE)) return false;
    if (this.model.get('type') === MESSAGE_TYPE.STICKER) return false;
    return this.isChatOfOneOrTwo() || (this.chat.get('chatType') === CHAT_TYPES.ROOM && !this.chat.isReadOnlyChat());
  }

  private isChatOfOneOrTwo(): boolean {
    return this.chat.isPrivateChat() || this.chat.hasPersonalChat();
  }

  private react(event: string, reactionId: string, messageId: string): void {
    const { isSetReactionsAllowed } = this.getReactionsAvailabilityFeatures();
    if (isSetReactionsAllowed) socketIOManager.emit(event, { messageId, reactionId });
  }
}
