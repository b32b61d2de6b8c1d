import Backbone from 'backbone';
import { ConfirmModalView } from '../../components/popup';
import { claimKey, type KeyClaim } from '../../components/view';
import { APP_EVENTS, channel, createEvents, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import type { ChatModel } from '../../records/chats';
import { isLocalCopy, MESSAGE_TYPE, type MessageAttributes, MessageModel } from '../../records/messages';
import type { DraftKeeper } from '../drafts/DraftKeeper';
import { unfinishedWork } from '../drafts/unfinishedWork';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, readMarkup, toMarkup } from '../editor/WrittenText';
import { type ComposerState, copyOf, type Intent, NO_FORWARD_OR_SHARE } from './ComposerState';
import { EditMode } from './EditMode';
import { KEYBOARD_TYPES } from './keyboardTypes';
import { splitComment } from './splitComment';

type Messages = Backbone.Collection<MessageModel> | MessageModel[];

interface Choice {
  selectedChatsCollection: Backbone.Collection<ChatModel>;
  hasPanelSelected?: boolean;
}

const chats = channel('chats-channel');
const EDITABLE_BY_KEY: unknown[] = [MESSAGE_TYPE.TEXT, MESSAGE_TYPE.FILE];
const SHARE_QUESTION_WIDTH_PX = 600;

const copiesOf = (messages: Messages) => (Array.isArray(messages) ? messages : messages.models).map(copyOf);

/**
 * Every change of the composer's mode. The field's text stays through all of them, except that an edit or a share puts
 * it aside for as long as it lasts. Whatever ends the choice of targets from here tells the chats page so.
 */
export class ModeSwitch {
  private readonly listener = createEvents();
  private readonly edit: EditMode;
  private escapeClaim?: KeyClaim;
  private sharedChat?: ChatModel;
  private question?: ConfirmModalView;
  /** The chats page has taken the field's text for the chat that it is about to open. */
  private isTextHandedOver = false;
  /** Picked when the chat was open before, and still without a preview then. */
  private returning: File[] = [];

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
    private readonly drafts: DraftKeeper,
  ) {
    this.edit = new EditMode(state, editor);
    this.listener
      .listenTo(eventBus, {
        [APP_EVENTS.EDIT_MESSAGE]: (message?: MessageModel) => message && this.startEdit(message),
        [APP_EVENTS.REPLY_MESSAGE]: (message?: MessageModel) => message && this.startReply(message),
        [APP_EVENTS.NEW_MESSAGE_REVIEW]: (preview?: MessageAttributes) => preview && this.addAttachment(preview),
      })
      .listenTo(chats, {
        [APP_EVENTS.MESSAGE_REPLY_CLOSE]: () => this.closeMessageReply(),
        [APP_EVENTS.MESSAGE_FORWARD_START]: (messages: Messages) => this.startForward(messages),
        [APP_EVENTS.MESSAGE_FORWARD_REQUEST]: (request) => this.takeForward(request),
        [APP_EVENTS.MESSAGE_FORWARD_MULTIPLE_CHOICE]: (choice: Choice) => this.takeChoice(choice),
        [APP_EVENTS.MESSAGE_FORWARD_FINISH]: () => this.handlePickingEnd(),
        [APP_EVENTS.MESSAGE_FORWARD_CANCEL]: () => this.handlePickingEnd(),
        [APP_EVENTS.CONTACT_SHARE_START]: (chat: ChatModel) => this.startShare(chat, true),
        [APP_EVENTS.CONTACT_SHARE_REQUEST]: (chat: ChatModel, markup?: string) => this.startShare(chat, false, markup),
        [APP_EVENTS.CONTACT_SHARE_MULTIPLE_CHOICE]: (choice: Choice) => this.takeChoice(choice),
        [APP_EVENTS.CONTACT_SHARE_FINISH]: () => this.handlePickingEnd(true),
        [APP_EVENTS.CONTACT_SHARE_CANCEL]: () => this.handlePickingEnd(),
      })
      .listenTo(state.events, {
        change: () => this.claimEscape(),
        'destroy:message': (message: MessageModel) => this.forgetDeleted(message),
      });
    chats.reply(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT, this.getDraftText);
    chats.reply(APP_EVENTS.MESSAGE_REPLY_MODEL, this.getReplyTarget);
  }

  handleEscape(): void {
    const { keyboardType, intent } = this.state;
    if (keyboardType === KEYBOARD_TYPES.REPLY) this.closeMessageReply();
    else if (keyboardType === KEYBOARD_TYPES.EDIT) this.closeMessageEdit();
    else if (intent.forwardMessages.length > 0) this.closeMessageForward();
    else {
      if (intent.isPicking) this.closeMessageForward();
      eventBus.trigger(APP_EVENTS.CLOSE_CURRENT_DIALOG);
    }
  }

  editLastMessage(): void {
    const last = chats.request<MessageModel | null>(APP_EVENTS.LAST_MESSAGE);
    const isEditable = last && EDITABLE_BY_KEY.includes(last.get('type')) && !isLocalCopy(last.attributes);
    if (isEditable) eventBus.trigger(APP_EVENTS.EDIT_MESSAGE, last);
  }

  closeMessageReply(): void {
    if (!this.state.intent.replyMessage) return;
    this.state.update({ replyMessage: undefined });
    this.settle();
  }

  closeMessageReplyMedia(): void {
    this.state.dropAttachments();
    this.editor.focusEnd();
  }

  closeMessageEdit(): void {
    this.edit.leave();
    this.editor.focusEnd();
  }

  /** The server has taken this markup. An edit that has gone on since stays open, and words behind it are new ones. */
  finishEdit(saved: string): void {
    const written = this.editor.getHtmlString();
    if (!written.startsWith(saved)) return;
    this.edit.turnIntoText(written.slice(saved.length));
    this.settle();
  }

  /** Ends a share too. */
  closeMessageForward(): void {
    this.leaveForward();
    this.settle();
  }

  closeMessageMedia(): void {
    this.state.dropAttachments();
    this.state.update({ replyMessage: undefined });
    this.closeMessageForward();
  }

  closeShareContact(): void {
    const chooseAgain = () => chats.trigger(APP_EVENTS.CONTACT_SHARE_START, this.sharedChat);
    this.question?.remove();
    this.question = new ConfirmModalView({
      title: localizationManager.get('close-forward-message-title'),
      message: localizationManager.get('close-forward-message-message'),
      submits: [
        { title: localizationManager.get('cancel-forward-message'), action: () => this.closeMessageForward() },
        { title: localizationManager.get('choose-another-chat'), action: chooseAgain },
      ],
      cancelBtn: localizationManager.get('cancel'),
      maxWidth: SHARE_QUESTION_WIDTH_PX,
    }).open();
  }

  hideInForward(hidden: Pick<Intent, 'isHiddenLabel' | 'isHiddenNameSender'>): void {
    this.state.update(hidden);
    this.editor.focusEnd();
  }

  changeReceiver(): void {
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, new Backbone.Collection(this.state.intent.forwardMessages));
  }

  /** The forward stays, and now goes into this chat. */
  stopPicking(): void {
    if (this.state.intent.forwardMessages.length === 0) return;
    this.rejoinComment();
    this.state.update({ isPicking: false, chatsAllocated: undefined });
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_CANCEL);
  }

  /** Goes on where the chat was left. Answers the files that had no preview yet. */
  resume(): File[] {
    const { roomID, chat } = this.state;
    if (chat.isReadOnlyChat()) {
      // Nobody could ever send it, and the page's reload would wait for it.
      unfinishedWork.drop(roomID);
      return [];
    }
    const { attachments = [], files = [], edit } = unfinishedWork.take(roomID) ?? {};
    this.returning = files;
    this.state.attachments.add(attachments);
    if (edit) {
      this.prepareEdit();
      this.edit.resume(edit);
    }
    return files;
  }

  release(files: File[]): void {
    this.keepUnfinished(files);
    this.listener.stopListening();
    chats.stopReplying(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT, this.getDraftText);
    chats.stopReplying(APP_EVENTS.MESSAGE_REPLY_MODEL, this.getReplyTarget);
    this.escapeClaim?.release();
    this.question?.remove();
    if (this.isTextHandedOver && this.state.intent.isPicking) this.editor.fill('');
  }

  private keepUnfinished(files: File[]): void {
    const { attachments, roomID, chat } = this.state;
    if (chat.isReadOnlyChat()) return;
    unfinishedWork.keep(roomID, { attachments: attachments.handOver(), files, edit: this.edit.unfinished() });
  }

  private readonly getReplyTarget = () => this.state.replyTarget;

  /** The text stays until this chat is really left for the target: a cancel or a refusal has nothing to give back. */
  private readonly getDraftText = (): string => {
    const { isPicking, contact } = this.state.intent;
    this.isTextHandedOver = Boolean(isPicking) && !contact;
    // Whole, with the mention that the words stand beside.
    if (contact) return isPicking ? this.editor.getHtmlString() : '';
    return isPicking
      ? readMarkup(this.editor.getHtmlString(), this.state.roomID).message
      : this.drafts.writtenText().message;
  };

  private startEdit(message: MessageModel): void {
    this.edit.end();
    this.prepareEdit();
    this.edit.start(message);
  }

  private prepareEdit(): void {
    this.leaveForward(true);
    this.state.dropAttachments();
  }

  private startReply(message: MessageModel): void {
    this.edit.end();
    this.leaveForward(true);
    this.state.update({ replyMessage: copyOf(message) });
    this.settle();
  }

  private addAttachment(preview: MessageAttributes): void {
    // A file ends an edit, whose text becomes its caption.
    this.edit.turnIntoText();
    const isReturning = this.returning.some((file) => file === preview.tempFile);
    if (this.state.intent.contact && !isReturning) this.leaveForward(true);
    this.state.attachments.add(new MessageModel(preview));
    if (document.activeElement !== this.editor.field) this.editor.focusEnd();
  }

  private startForward(messages: Messages): void {
    const { isHiddenLabel, isHiddenNameSender, contact, isPicking } = this.state.intent;
    const hasContactCome = contact && !isPicking;
    if (contact) this.editor.fill(joinMarkup(contact.markupBefore, hasContactCome && this.editor.getHtmlString()));
    this.isTextHandedOver = false;
    this.state.dropAttachments();
    this.rejoinComment();
    // Words that were written for an edit, or beside a contact that has come here, are meant for this chat.
    const staysWhole = hasContactCome || (this.state.intent.edit && this.editor.isChanged());
    this.edit.end();
    const markup = this.editor.getHtmlString();
    const { comment, markupBefore } = splitComment(markup, staysWhole ? markup : this.state.intent.markupBefore);
    this.begin({
      forwardMessages: copiesOf(messages),
      isPicking: true,
      isHiddenLabel,
      isHiddenNameSender,
      markupBefore,
    });
    if (markupBefore) this.editor.fill(comment);
    this.settle();
  }

  private takeForward({ forwardMessages, draftText }: { forwardMessages?: Messages; draftText?: string }): void {
    if (!forwardMessages) return;
    const { isHiddenLabel, isHiddenNameSender, isPicking } = this.state.intent;
    this.edit.end();
    this.rejoinComment();
    const markupBefore = isPicking ? this.state.intent.markupBefore : this.editor.getHtmlString();
    this.begin({ forwardMessages: copiesOf(forwardMessages), isHiddenLabel, isHiddenNameSender, markupBefore });
    // A forward that comes back to the chat where it began finds its text still here.
    if (draftText && !isPicking) {
      this.editor.fill(joinMarkup(markupBefore, toMarkup(draftText, [], { withoutAddresses: true })));
    }
    this.settle();
  }

  /** The words that have been written beside a contact stay with it when it moves on. */
  private startShare(chat: ChatModel, isPicking: boolean, carriedMarkup?: string): void {
    const { _id = '', name } = chat.get('userDetail') ?? chat.get('user') ?? {};
    this.sharedChat = chat;
    this.edit.end();
    this.rejoinComment();
    const { contact, isPicking: wasPicking } = this.state.intent;
    const inField = this.editor.getHtmlString();
    const isSame = contact?._id === _id;
    const markup = carriedMarkup || (isSame && inField);
    // Another one that has come here stays as text.
    const isReplaced = contact && (isSame || wasPicking);
    const markupBefore = joinMarkup(contact?.markupBefore, !isReplaced && inField);
    this.begin({ contact: { _id, name, markupBefore }, isPicking });
    if (markup) this.editor.fill(markup);
    else this.editor.fillWithMention({ _id, name });
    this.settle();
  }

  private takeChoice({ selectedChatsCollection, hasPanelSelected }: Choice): void {
    const { isPicking, contact } = this.state.intent;
    if (!isPicking) return;
    this.state.update({ chatsAllocated: hasPanelSelected ? [...selectedChatsCollection.models] : [] });
    if (contact && !this.editor.hasText()) this.editor.fillWithMention(contact);
  }

  /** After a hand-over there is nothing left to end: only a refusal or a cancel finds the composer still picking. */
  private handlePickingEnd(isRefused = false): void {
    const { isPicking, contact } = this.state.intent;
    if (!isPicking) return;
    if (contact) {
      const { markupBefore, name } = contact;
      const hasWords = this.editor.field.textContent?.trim() !== `@${name}`;
      this.editor.fill(joinMarkup(markupBefore, isRefused && hasWords && this.editor.getHtmlString()));
    }
    this.rejoinComment();
    this.state.update(NO_FORWARD_OR_SHARE);
    this.drafts.updateDraft();
  }

  private forgetDeleted(message: MessageModel): void {
    const { replyMessage, forwardMessages, edit } = this.state.intent;
    const others = forwardMessages.filter((other) => other !== message);
    // The server would refuse the edit for ever.
    if (message === edit?.message) this.edit.end(true);
    else if (message === replyMessage) this.state.update({ replyMessage: undefined });
    else if (others.length > 0) this.state.update({ forwardMessages: others });
    else this.leaveForward();
    this.drafts.updateDraft();
  }

  /** While targets are picked the focus may be anywhere, and in a channel the field cannot take it at all. */
  private claimEscape(): void {
    if (this.state.intent.isPicking) {
      this.escapeClaim ??= claimKey('escape', 'composerPicking', () => this.closeMessageForward());
    } else {
      this.escapeClaim?.release();
      this.escapeClaim = undefined;
    }
  }

  private begin(intent: Partial<Intent>): void {
    this.edit.leave();
    this.state.update({ ...NO_FORWARD_OR_SHARE, replyMessage: undefined, ...intent });
  }

  private rejoinComment(): void {
    const { isPicking, markupBefore } = this.state.intent;
    if (isPicking && markupBefore) this.editor.fill(joinMarkup(markupBefore, this.editor.getHtmlString()));
  }

  /** A contact that has come here stays as text, with the words beside it, when the user only begins something else. */
  private leaveForward(keepsContact = false): void {
    const { contact, forwardMessages, isPicking } = this.state.intent;
    if (!contact && !isPicking && forwardMessages.length === 0) return;
    const staying = keepsContact && !isPicking && this.editor.getHtmlString();
    if (contact) this.editor.fill(joinMarkup(contact.markupBefore, staying));
    this.rejoinComment();
    this.state.update(NO_FORWARD_OR_SHARE);
    chats.trigger(contact ? APP_EVENTS.CONTACT_SHARE_CANCEL : APP_EVENTS.MESSAGE_FORWARD_CANCEL);
  }

  private settle(): void {
    this.drafts.updateDraft();
    this.editor.focusEnd();
  }
}
