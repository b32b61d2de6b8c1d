import { createEvents } from '../../core/bus';
import type { ChatModel, Draft } from '../../records/chats';
import { type MessageAttributes, MessageModel } from '../../records/messages';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, readMarkup, toMarkup, type WrittenText } from '../editor/WrittenText';
import type { ComposerState } from '../modes/ComposerState';
import { textOf } from './decideDraft';
import { draftText } from './joinDrafts';
import type { DraftField, RoomDraft } from './RoomDraft';
import { roomDrafts } from './roomDrafts';

function modelsOf(records: unknown): MessageModel[] {
  const present = [records].flat().filter((record): record is MessageAttributes => Boolean(Object(record)._id));
  return present.map((record) => new MessageModel(record));
}

const markupOf = (draft: Draft | null) => toMarkup(textOf(draft), draft?.entities);

/** The composer's end of its chat's draft: what the field, a reply and a forward make of it. A reader has none. */
export class FieldDraft implements DraftField {
  private readonly listener = createEvents();
  private room?: RoomDraft;

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
  ) {
    this.listener.listenTo(editor.events, 'input', () => state.intent.edit || this.room?.pushLater());
  }

  get isComposing(): boolean {
    return this.editor.isComposing;
  }

  get isLent(): boolean {
    const { isPicking, contact } = this.state.intent;
    return Boolean(isPicking || contact);
  }

  followChat(chat: ChatModel): void {
    this.room?.followChat(chat);
  }

  restore(): void {
    const { isReadOnly, chat } = this.state;
    if (isReadOnly) return;
    const room = roomDrafts.of(chat);
    room.open(this, chat);
    this.room = room;
  }

  /** The text that belongs to this chat, and not to an edit or a share. A contact that has come here waits behind it. */
  writtenText(): WrittenText {
    const { intent, markupAside, roomID } = this.state;
    const isForHere = !intent.edit && !(intent.contact && intent.isPicking);
    return readMarkup(joinMarkup(markupAside, isForHere && this.editor.getHtmlString()), roomID);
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
    const text = this.writtenText();
    const { replyMessage, forwardMessages: messages, isPicking } = this.state.intent;
    const forwardMessages = isPicking ? [] : messages;
    if (!text.message && !replyMessage && forwardMessages.length === 0) return null;
    return {
      ...draftText(text),
      ...(forwardMessages.length > 0 && { forwardMessageId: forwardMessages.map(({ id }) => id) }),
      ...(replyMessage && { repliedMessageId: replyMessage.id }),
      repliedMessage: replyMessage?.attributes,
      forwardMessage: forwardMessages.map(({ attributes }) => attributes),
    };
  }

  show(draft: Draft | null): void {
    const markup = markupOf(draft);
    if (!this.isLent) this.showMessages(draft, markup);
    if (this.isLent || this.state.intent.edit) this.state.update({ markupBefore: markup });
    else this.editor.fill(markup);
  }

  clear(): void {
    this.state.update({ replyMessage: undefined, forwardMessages: [], markupBefore: undefined });
    if (!this.state.intent.edit) this.editor.fill('');
  }

  fill(draft: Draft): void {
    this.editor.fill(markupOf(draft));
  }

  addAbove(draft: Draft): void {
    const { intent } = this.state;
    if (intent.edit || this.isLent)
      this.state.update({ markupBefore: joinMarkup(markupOf(draft), intent.markupBefore) });
    else this.editor.fill(joinMarkup(markupOf(draft), this.editor.getHtmlString()), true);
  }

  takeBack(draft: Draft): void {
    this.addAbove(draft);
    const { edit, replyMessage, forwardMessages } = this.state.intent;
    const isFree = !edit && !replyMessage && forwardMessages.length === 0 && !this.isLent;
    if (isFree) this.showMessages(draft, this.editor.getHtmlString());
  }

  private showMessages(draft: Draft | null, markup: string): void {
    const forwardMessages = modelsOf(draft?.forwardMessage);
    const [replyMessage] = forwardMessages.length > 0 ? [] : modelsOf(draft?.repliedMessage);
    // A draft does not tell a forward's comment from what had waited here before it.
    this.state.update({ replyMessage, forwardMessages, markupBefore: forwardMessages.length > 0 ? markup : undefined });
  }
}
