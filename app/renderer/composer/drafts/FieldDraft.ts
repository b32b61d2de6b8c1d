/*
 * Translates between a chat's draft and what the composer shows, in both directions. `restore`
 * opens the chat's shared room draft with this object as its field; typing, updates and sending
 * are then passed on to that room until `release` closes it. Without a room, as in a read-only
 * chat, those calls do nothing. The current intent decides where a draft's text goes: into the
 * field, or aside into `markupBefore` or the comment's `markupAside` while the field holds
 * something else.
 */
import { isEqual } from 'underscore';
import { createEvents } from '../../core/bus';
import type { ChatModel, Draft } from '../../records/chats';
import { type MessageAttributes, MessageModel } from '../../records/messages';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, readMarkup, type WrittenText } from '../editor/WrittenText';
import type { ComposerState } from '../modes/ComposerState';
import { draftText, markupOf } from './joinDrafts';
import { hiddenSenders } from './keptTexts';
import type { DraftField, RoomDraft } from './RoomDraft';
import { roomDrafts } from './roomDrafts';

/**
 * Takes one record, a list or nothing: `Object(undefined)._id` is undefined, so a missing record
 * is filtered out like one without an id.
 */
function modelsOf(records: unknown): MessageModel[] {
  const present = [records].flat().filter((record): record is MessageAttributes => Boolean(Object(record)._id));
  return present.map((record) => new MessageModel(record));
}

/** The composer's end of its chat's draft: what the field, a reply and a forward make of it. A reader has none. */
export class FieldDraft implements DraftField {
  private readonly listener = createEvents();
  private room?: RoomDraft;
  /** As kept in page storage. */
  private hidden?: Draft;

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
  ) {
    // Typing in an edit changes a message and not the draft, so it schedules no push.
    this.listener
      .listenTo(editor.events, 'input', () => this.isEditing || this.room?.pushLater())
      .listenTo(state.events, 'change:intent', () => this.keepHidden());
  }

  get isComposing(): boolean {
    return this.editor.isComposing;
  }

  get isLent(): boolean {
    const { isPicking, contact } = this.state.intent;
    return Boolean(isPicking || contact);
  }

  /** What the text answers, also before its quote can be shown. */
  get repliedMessage(): MessageModel | undefined {
    const { awaitedReplyId: _id } = this.room ?? {};
    // Carries nothing but the id, which is enough to answer a message whose record has not come
    // yet. A reply target in the state takes precedence.
    const awaited = _id && !this.state.isBorrowed ? new MessageModel({ _id: String(_id) }) : undefined;
    return this.state.replyTarget ?? awaited;
  }

  /** Named by page storage alone: its comment would leave without it. */
  get awaitsForward(): boolean {
    return !this.state.isBorrowed && Boolean(this.room?.awaitsForward);
  }

  private get isEditing(): boolean {
    const { edit, isNext } = this.state.intent;
    return Boolean(edit && !isNext);
  }

  followChat(chat: ChatModel): void {
    this.room?.followChat(chat);
  }

  restore(): void {
    const { isReadOnly, chat } = this.state;
    if (isReadOnly) return;
    const room = roomDrafts.of(chat);
    // `this.room` is set only after this call, so input reported while it runs schedules no push
    // from here.
    room.open(this, chat);
    this.room = room;
  }

  /** The text that belongs to this chat, and not to an edit or a share. A contact that has come here waits behind it. */
  writtenText(look?: { isDraft: boolean }): WrittenText {
    const { contact, isPicking, comment, markupBefore } = this.state.intent;
    // Picking alone or a contact alone still leaves the field to this chat; it takes both, or an
    // edit, to exclude it.
    const isForHere = !this.isEditing && !(contact && isPicking);
    const inField = isForHere ? this.editor.getHtmlString() : '';
    const own = markupBefore ?? inField;
    // Text set aside comes first and the field follows: with "A" aside and "B" in the field, both
    // are joined in that order. With nothing aside, the field is already `own`, and must not be
    // added twice.
    const beside = markupBefore !== undefined && inField;
    return readMarkup(joinMarkup(comment?.withoutIt(own) ?? own, beside), this.state.roomID, look);
  }

  updateDraft(): void {
    this.room?.updateDraft();
  }

  handleSent(reachesServerNow: boolean): void {
    this.room?.handleSent(reachesServerNow);
  }

  release(): void {
    this.listener.stopListening();
    this.room?.close(this);
    this.room = undefined;
  }

  /** With the whole messages, as the server will hand it back: the chat may be opened again before it has. */
  read(): Draft | null {
    const text = this.writtenText({ isDraft: true });
    const { replyMessage, forwardMessages: messages, isPicking } = this.state.intent;
    const forwardMessages = isPicking ? [] : messages;
    // Null means that there is no draft at all. Forwards do not count while picking, so they alone
    // give null then.
    if (!text.message && !replyMessage && forwardMessages.length === 0) return null;
    return {
      ...draftText(text),
      ...this.forwardOf(forwardMessages),
      ...(replyMessage && { repliedMessageId: replyMessage.id }),
      repliedMessage: replyMessage?.attributes,
      forwardMessage: forwardMessages.map(({ attributes }) => attributes),
    };
  }

  show(draft: Draft | null): void {
    const markup = markupOf(draft);
    // This comes first because it resets the comment; the intent is read again afterwards. A lent
    // field keeps its messages and its comment, and the draft's text waits aside.
    if (!this.isLent) this.showMessages(draft, markup);
    const { comment, edit, isNext } = this.state.intent;
    if (comment) comment.markupAside = markup;
    else if (this.isLent || edit || isNext) this.state.update({ markupBefore: markup });
    else this.editor.fill(markup);
  }

  clear(): void {
    this.state.update({ replyMessage: undefined, forwardMessages: [], markupBefore: undefined, comment: undefined });
    // During an edit the field holds the edited message's text, which must survive the end of the
    // draft.
    if (!this.isEditing) this.editor.fill('');
  }

  fill(draft: Draft): void {
    this.editor.fill(markupOf(draft));
  }

  /**
   * What is already there stays below the added text, wherever this chat's text currently waits.
   */
  addAbove(draft: Draft): void {
    const { intent } = this.state;
    if (intent.comment) intent.comment.markupAside = joinMarkup(markupOf(draft), intent.comment.markupAside);
    else if (intent.edit || intent.isNext || this.isLent)
      this.state.update({ markupBefore: joinMarkup(markupOf(draft), intent.markupBefore) });
    else this.editor.fill(joinMarkup(markupOf(draft), this.editor.getHtmlString()), true);
  }

  addMessages(draft: Draft): void {
    const { markupBefore, replyMessage, forwardMessages } = this.state.intent;
    // A reply or forward chosen here wins over the draft's, and a lent field takes neither.
    if (replyMessage || forwardMessages.length > 0 || this.isLent) return;
    this.showMessages(draft, markupBefore ?? this.editor.getHtmlString());
  }

  private forwardOf(forwardMessages: readonly MessageModel[]): Partial<Draft> {
    const { isHiddenLabel, isHiddenNameSender } = this.state.intent;
    if (forwardMessages.length === 0) return {};
    const forwardMessageId = forwardMessages.map(({ id }) => id);
    // The label's flag goes along only when the sender's name is hidden, so a draft without
    // `isHiddenNameSender` carries neither.
    return { forwardMessageId, ...(isHiddenNameSender && { isHiddenLabel, isHiddenNameSender }) };
  }

  private keepHidden(): void {
    const { forwardMessages, isPicking, isHiddenNameSender } = this.state.intent;
    const isWaiting = isHiddenNameSender && !isPicking && forwardMessages.length > 0;
    const hidden = isWaiting ? { message: '', ...this.forwardOf(forwardMessages) } : undefined;
    // Compared by content, as `hidden` is built anew on each change. Both are undefined at first,
    // so an intent without a hidden forward does not drop what was stored for the room earlier.
    if (isEqual(hidden, this.hidden)) return;
    this.hidden = hidden;
    if (hidden) hiddenSenders.set(this.state.roomID, hidden);
    else hiddenSenders.drop(this.state.roomID);
  }

  private showMessages(draft: Draft | null, markup: string): void {
    const forwardMessages = modelsOf(draft?.forwardMessage);
    const ids = forwardMessages.map(({ id }) => id);
    // The draft's own flags are tried first, then those in page storage. Either counts only for
    // exactly the same forwards in the same order: flags kept for ids 1 and 2 do not apply to 2
    // and 1, or to 1 alone.
    const hidden = [draft, ids.length > 0 ? hiddenSenders.get(this.state.roomID) : undefined].find(
      (each) => each?.isHiddenNameSender && isEqual(each.forwardMessageId, ids),
    );
    // A forward excludes a reply, so a draft with both shows the forward only.
    const [replyMessage] = forwardMessages.length > 0 ? [] : modelsOf(draft?.repliedMessage);
    // A draft does not tell a forward's comment from what had waited here before it.
    this.state.update({
      replyMessage,
      forwardMessages,
      isHiddenLabel: Boolean(hidden?.isHiddenLabel),
      isHiddenNameSender: Boolean(hidden),
      comment: undefined,
      hasOwnWords: markup !== '',
    });
  }
}
