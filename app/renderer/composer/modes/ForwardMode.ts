import Backbone from 'backbone';
import { claimKey, type KeyClaim } from '../../components/view';
import { ask, untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel, createEvents } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { type AnyChat, type ChatModel, type ForwardRequest, targetChoice } from '../../records/chats';
import { copyOf } from '../../records/messages';
import type { FieldDraft } from '../drafts/FieldDraft';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, readMarkup, toMarkup } from '../editor/WrittenText';
import { type ComposerState, type Intent, NO_FORWARD_OR_SHARE, personOf } from './ComposerState';
import type { EditMode } from './EditMode';
import { TravellingComment } from './TravellingComment';

const chats = channel('chats-channel');
const SHARE_QUESTION_WIDTH_PX = 600;

/**
 * A forward or a shared contact that has come to this chat, or the comment for those whose targets are being chosen from
 * here. What travels then, and where to, is the choice's own.
 */
export class ForwardMode {
  private readonly listener = createEvents();
  private readonly events = createEvents();
  private escapeClaim?: KeyClaim;
  /** The contact that has come. */
  private sharedChat?: AnyChat;
  /** The choice has taken the field's text for the chat that is about to open. */
  private isTextHandedOver = false;

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
    private readonly drafts: FieldDraft,
    private readonly edit: EditMode,
    private readonly settle: () => void,
  ) {
    this.listener
      .listenTo(chats, {
        [APP_EVENTS.MESSAGE_FORWARD_REQUEST]: (request) => this.takeForward(request),
        [APP_EVENTS.CONTACT_SHARE_REQUEST]: (chat, markup) => this.takeContact(chat, markup),
      })
      .listenTo(targetChoice.events, {
        begin: () => (targetChoice.isForwarding ? this.startForward() : this.startShare()),
        change: () => this.followChoice(),
        end: () => this.handlePickingEnd(),
      })
      .listenTo(state.events, 'change', () => this.claimEscape())
      .listenTo(editor.events, 'input', () => this.followComment());
    chats.reply(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT, this.getDraftText);
  }

  closeMessageForward(): void {
    this.leave();
    this.settle();
  }

  /** A contact that has come here stays as text, with the words beside it, when the user only begins something else. */
  leave(keepsContact = false): void {
    const { contact, forwardMessages, isPicking } = this.state.intent;
    if (isPicking) {
      targetChoice.cancel();
      return;
    }
    if (!contact && forwardMessages.length === 0) return;
    this.endComment();
    this.bringBack(!contact || keepsContact);
    this.state.update(NO_FORWARD_OR_SHARE);
    chats.trigger(contact ? APP_EVENTS.CONTACT_SHARE_CANCEL : APP_EVENTS.MESSAGE_FORWARD_CANCEL);
  }

  /** For an edit. A forward that has come here waits beneath it. */
  makeWay(): void {
    const { contact, isPicking } = this.state.intent;
    if (contact || isPicking) this.leave(true);
  }

  async closeShareContact(): Promise<void> {
    const answer = await ask({
      title: localizationManager.get('close-forward-message-title'),
      message: localizationManager.get('close-forward-message-message'),
      answers: [
        { title: localizationManager.get('cancel-forward-message'), value: 'end' },
        { title: localizationManager.get('choose-another-chat'), value: 'choose' },
      ],
      maxWidth: SHARE_QUESTION_WIDTH_PX,
      until: [untilEvent(this.events, 'released')],
    });
    if (answer === 'end') {
      // Agreed to: the words beside a contact go with it.
      if (this.state.intent.contact) this.editor.fill('');
      this.closeMessageForward();
    }
    // While it is being chosen where the contact goes, that simply goes on.
    if (answer === 'choose' && !this.state.intent.isPicking && this.sharedChat)
      chats.trigger(APP_EVENTS.CONTACT_SHARE_START, this.sharedChat);
  }

  /** By Escape: nobody likes to tick the same chats twice because of one key. Answers whether the choice is over. */
  leaveChoice(): boolean {
    this.escapeClaim?.renew();
    const isOver = targetChoice.targets.length === 0;
    if (isOver) this.closeMessageForward();
    else void this.closeShareContact();
    return isOver;
  }

  hide(hidden: Pick<Intent, 'isHiddenLabel' | 'isHiddenNameSender'>): void {
    this.state.update(hidden);
    this.editor.focusEnd();
  }

  changeReceiver(): void {
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, new Backbone.Collection([...this.state.intent.forwardMessages]));
  }

  /** The forward stays, and now goes into this chat. */
  stopPicking(): void {
    const { isPicking, forwardMessages, markupBefore } = this.state.intent;
    if (!isPicking || forwardMessages.length === 0) return;
    this.bringBack();
    const kept = { markupBefore: undefined, hasOwnWords: Boolean(markupBefore) };
    this.state.update({ isPicking: false, forwardMessages: forwardMessages.map(copyOf), ...kept });
    targetChoice.cancel();
  }

  release(): void {
    this.listener.stopListening();
    chats.stopReplying(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT, this.getDraftText);
    this.escapeClaim?.release();
    this.events.trigger('released');
    const { isPicking, comment, markupBefore } = this.state.intent;
    if (!isPicking || !this.isTextHandedOver) {
      this.endComment();
    } else if (comment || markupBefore || this.state.isReadOnly) {
      this.state.update({ comment: undefined });
      this.editor.fill(comment?.markupAside ?? '');
    }
  }

  /** Only what belongs to this chat stays in it. */
  endComment(): void {
    const { comment, markupBefore } = this.state.intent;
    if (!comment) return;
    const isAside = markupBefore !== undefined;
    const left = comment.withoutIt(markupBefore ?? this.editor.getHtmlString());
    this.state.update({ comment: undefined, hasOwnWords: left !== '', ...(isAside && { markupBefore: left }) });
    if (!isAside) this.editor.fill(left);
  }

  /** The text stays until this chat is really left for the target: a cancel or a refusal has nothing to give back. */
  private readonly getDraftText = (): string => {
    const { isPicking, contact, comment, markupBefore, isHiddenLabel, isHiddenNameSender } = this.state.intent;
    const { chat, isReadOnly, roomID } = this.state;
    const markup = this.editor.getHtmlString();
    this.isTextHandedOver = Boolean(isPicking) && !contact;
    // Whole, with the mention that the words stand beside.
    if (contact) return isPicking ? markup : '';
    if (!isPicking) return this.drafts.writtenText().message;
    const isDraft = !markupBefore && !isReadOnly;
    const home = comment ? comment.homeOf(markup) : isDraft ? chat : undefined;
    targetChoice.terms = { isHiddenLabel, isHiddenNameSender, home };
    return readMarkup(markup, roomID).message;
  };

  private startForward(): void {
    const { isHiddenLabel, isHiddenNameSender, contact, edit } = this.state.intent;
    // Words that were written for an edit, or beside a contact that has come here, are meant for this chat.
    const isForHere = contact || (edit && this.editor.isChanged());
    this.isTextHandedOver = false;
    if (edit) this.endComment();
    this.edit.end();
    this.bringBack();
    const { comment, hasOwnWords, forwardMessages } = this.state.intent;
    const stays = !comment && (isForHere || (hasOwnWords && forwardMessages.length > 0));
    const markupBefore = stays ? this.editor.getHtmlString() : undefined;
    this.begin({ isPicking: true, isHiddenLabel, isHiddenNameSender, comment, markupBefore });
    if (stays) this.editor.fill('');
    this.settle();
  }

  private takeForward({ forwardMessages, draftText, home, isHiddenLabel, isHiddenNameSender }: ForwardRequest): void {
    const { isPicking } = this.state.intent;
    this.edit.end();
    if (!isPicking) this.endComment();
    this.bringBack();
    const { comment, markupBefore } = this.state.intent;
    const markup = this.editor.getHtmlString();
    const forward = { forwardMessages: forwardMessages.map(copyOf), isHiddenLabel, isHiddenNameSender };
    this.begin({ ...forward, comment, hasOwnWords: Boolean(isPicking ? markupBefore : markup) });
    // A forward that comes back to the chat where it began finds its text still here.
    if (draftText && !isPicking && home?.roomID !== this.state.roomID) this.takeComment(draftText, markup, home);
    this.settle();
  }

  private takeComment(text: string, markupAside: string, home?: ChatModel): void {
    this.editor.fill(toMarkup(text, [], { withoutAddresses: true }));
    const comment = new TravellingComment(text, this.editor.getHtmlString(), markupAside, home);
    this.state.update({ comment });
  }

  private followComment(): void {
    const { comment, markupBefore } = this.state.intent;
    // Otherwise it waits outside, and others are written.
    if (markupBefore === undefined) comment?.follow(this.editor.getHtmlString());
  }

  private startShare(): void {
    this.placeContact(targetChoice.contactData, { isPicking: true });
  }

  private takeContact(chat: AnyChat, carriedMarkup?: string): void {
    this.sharedChat = chat;
    this.placeContact(chat, { contact: personOf(chat) }, carriedMarkup);
  }

  /** The words that have been written beside a contact stay with it when it moves on. */
  private placeContact(chat: AnyChat | undefined, intent: Partial<Intent>, carriedMarkup?: string): void {
    const person = personOf(chat);
    this.edit.end();
    this.endComment();
    const { contact, isPicking: wasPicking, markupBefore } = this.state.intent;
    if (!contact) this.bringBack();
    const inField = this.editor.getHtmlString();
    const isSame = contact?._id === person._id;
    const markup = carriedMarkup || (isSame && inField);
    // Another one that has come here stays as text.
    const isReplaced = contact && (isSame || wasPicking);
    this.begin({ ...intent, markupBefore: joinMarkup(contact && markupBefore, !isReplaced && inField) });
    if (markup) this.editor.fill(markup);
    else this.editor.fillWithMention(person);
    this.settle();
  }

  private followChoice(): void {
    const { isPicking, contact } = this.state.intent;
    if (!isPicking) return;
    this.state.events.trigger('change:intent change');
    if (contact && !this.editor.hasText()) this.editor.fillWithMention(contact);
  }

  /** After a hand-over there is nothing left to end: only a refusal or a cancel finds the composer still picking. */
  private handlePickingEnd(): void {
    const { isPicking, contact } = this.state.intent;
    // A reader's field is hidden now. What it holds was for others, and would go along with the next forward.
    if (this.state.isReadOnly) this.editor.fill('');
    if (!isPicking) return;
    this.endComment();
    const hasWords = this.editor.field.textContent?.trim() !== `@${contact?.name}`;
    this.bringBack(!contact || hasWords);
    this.state.update(NO_FORWARD_OR_SHARE);
    this.drafts.updateDraft();
  }

  /** While targets are picked the focus may be anywhere, and in a channel the field cannot take it at all. */
  private claimEscape(): void {
    if (this.state.intent.isPicking) {
      this.escapeClaim ??= claimKey('escape', 'composerPicking', () => this.leaveChoice());
    } else {
      this.escapeClaim?.release();
      this.escapeClaim = undefined;
    }
  }

  private begin(intent: Partial<Intent>): void {
    this.state.update({ ...NO_FORWARD_OR_SHARE, replyMessage: undefined, ...intent });
  }

  /** The field's own text, above what stands in the field unless that was only meant for somebody else. */
  private bringBack(keepsWritten: boolean | undefined = true): void {
    const { markupBefore } = this.state.intent;
    if (markupBefore === undefined) return;
    this.editor.fill(joinMarkup(markupBefore, keepsWritten && this.editor.getHtmlString()));
  }
}
