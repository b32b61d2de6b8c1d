import { isEqual, omit } from 'underscore';
import { offlineManager } from '../../connection/offline';
import { asRecord, loginUserManager } from '../../connection/session';
import { type ClientEvent, outbox, socketIOManager } from '../../connection/socket';
import { APP_EVENTS, createEvents, eventBus } from '../../core/bus';
import { decryptText } from '../../core/cipher';
import { pageReload } from '../../core/connectivity';
import { unsentMessages } from '../../message-actions';
import type { ChatModel, Draft } from '../../records/chats';
import { type MessageAttributes, MessageModel, type MessageRecord } from '../../records/messages';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, readMarkup, toMarkup, type WrittenText } from '../editor/WrittenText';
import type { ComposerState } from '../modes/ComposerState';
import { KEEP_DELAY_MS, keptTexts, leftDrafts } from './keptTexts';
import { DRAFT_TIMEOUT_MS, gistOf, PushedDrafts, textOf } from './PushedDrafts';
import { unattendedDrafts, withoutRecords } from './unattendedDrafts';

/** The socket of an old server seems alive for a while after the network has gone. */
const hasLine = () => socketIOManager.isLoginned && !offlineManager.showStatus;

const isLeaving = ({ isSending, isFileUploading }: MessageAttributes) => Boolean(isSending && !isFileUploading);

function modelsOf(records: unknown): MessageModel[] {
  const present = [records].flat().filter((record): record is MessageAttributes => Boolean(Object(record)._id));
  return present.map((record) => new MessageModel(record));
}

/**
 * What is written here is in the chat's draft, or on its way there and meanwhile in page storage. A draft that changes
 * elsewhere reaches the field, but never over anything that is newer here.
 */
export class DraftKeeper {
  private readonly listener = createEvents();
  /** The chat's draft as last pushed or heard of. */
  private draftMessage: Draft | null = null;
  private readonly pushed = new PushedDrafts();
  private readonly sentFromHere = new Set<unknown>();
  private isReleased = false;
  private draftTimer?: number;
  /** There while typed text waits to be kept; the page's reload waits with it. */
  private stopKeeping?: () => void;

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
  ) {
    if (state.isReadOnly) return;
    const inRoom =
      <Notice>(handle: (notice: Notice) => void) =>
      (notice?: Notice & { roomID?: string }) =>
        notice?.roomID === state.roomID && handle(notice);
    this.listener.listenTo(editor.events, 'input', () => this.handleInput());
    this.listener.listenTo(eventBus, {
      [APP_EVENTS.DRAFT]: inRoom<{ draftMessage?: Draft | null }>(({ draftMessage }) =>
        this.handleServerDraft(draftMessage ?? null),
      ),
      [APP_EVENTS.NEW_LOCAL_MESSAGE]: inRoom<MessageRecord>(({ localID }) => {
        this.sentFromHere.add(localID);
        this.handleOwnMessage();
      }),
      [APP_EVENTS.NEW_MESSAGE]: inRoom<MessageRecord>(({ localID, userID }) => {
        if (userID === loginUserManager.getUserId() && this.sentFromHere.delete(localID)) this.handleOwnMessage();
      }),
      [APP_EVENTS.DELETE_DRAFT_MESSAGE]: inRoom(() => this.handleDeleteDraft()),
    });
  }

  followChat(chat: ChatModel): void {
    if (this.state.isReadOnly) return;
    chat.injectDraftObj();
    // The records hear an event first. A moment later it is known which event it was.
    this.listener.stopListening(undefined, 'change:draftMessage');
    this.listener.listenTo(chat, 'change:draftMessage', () => queueMicrotask(() => this.handleDraftChange()));
  }

  restore(): void {
    const { isReadOnly, roomID } = this.state;
    unattendedDrafts.handBack(roomID);
    if (isReadOnly) return;
    this.setDraft(this.chatDraft());
    // A message that never arrived has left its own text as the draft, and that one may go with it.
    for (const { localID, message = '' } of unsentMessages.inRoom(roomID)) {
      const text = message && decryptText(message);
      if (!text || text !== textOf(this.draftMessage)) this.sentFromHere.add(localID);
      if (text) this.pushed.remember({ message: text });
    }
    this.pushed.recall(leftDrafts.get(roomID)?.gists);
    const kept = keptTexts.get(roomID);
    if (!kept) return;
    const draftNow = textOf(this.draftMessage).trim();
    // Another device has written since.
    if (draftNow && draftNow !== (kept.draftBefore ?? draftNow)) {
      keptTexts.drop(roomID);
      return;
    }
    // The chat was left a moment ago: the answer to its last push must not bring back what is sent meanwhile.
    this.pushed.add(this.draftMessage);
    this.editor.fill(toMarkup(kept.message, kept.entities));
    this.pushLater();
  }

  /** The text that belongs to this chat, and not to an edit or a share. A contact that has come here waits behind it. */
  writtenText(): WrittenText {
    const { intent, markupAside, roomID } = this.state;
    const isForHere = !intent.edit && !(intent.contact && intent.isPicking);
    return readMarkup(joinMarkup(markupAside, isForHere && this.editor.getHtmlString()), roomID);
  }

  /** `isInDoubt`: the server may lack the draft that it was given, so an equal one is pushed too. */
  updateDraft(isInDoubt = false): void {
    if (this.state.isReadOnly) return;
    this.stopTimers();
    const draft = this.currentDraft();
    const isKnown = isEqual(draft, this.draftMessage && withoutRecords(this.draftMessage)) && !(draft && isInDoubt);
    // The user has just become a reader. The text waits in page storage until a draft can be pushed again.
    const isWithheld = !isKnown && this.state.chat.isReadOnlyChat();
    if (!isKnown && !isWithheld) this.pushDraft(draft);
    // Until the server has answered, the text may have been lost on its way.
    if (this.pushed.isUnanswered) this.keep();
    else if (isWithheld) this.keep(textOf(this.draftMessage).trim());
    else keptTexts.drop(this.state.roomID);
  }

  /** The field leaves as a message. The server ends the draft by itself, but only once that message has reached it. */
  handleSent(reachesServerNow = true): void {
    if (this.state.isReadOnly) return;
    this.stopTimers();
    keptTexts.drop(this.state.roomID);
    this.withdrawWaiting();
    if (this.draftMessage && !reachesServerNow) this.endDraft();
    this.draftMessage = null;
    this.state.chat.unset('draftMessage');
  }

  release(): void {
    const unsent = unsentMessages.inRoom(this.state.roomID);
    this.listener.stopListening();
    // A repeat that is under way is about to end the draft.
    this.updateDraft(unsent.some(isLeaving));
    if (unsent.length > 0) unattendedDrafts.guard(this.state.chat);
    this.pushed.stopWaiting();
    this.isReleased = true;
  }

  /** A removal that waits for the line would take what another device writes meanwhile. */
  private endDraft(): void {
    if (hasLine()) this.pushDraft(null);
    else leftDrafts.set(this.state.roomID, { message: textOf(this.draftMessage), gists: this.pushed.gists });
  }

  /**
   * After an outage the server tells of the draft before it has read the message that the draft has become. Other words
   * are from another device, and must stay.
   */
  private hasLeft(draft: Draft | null): boolean {
    return draft !== null && !this.draftMessage && this.pushed.remembers(draft);
  }

  /** Still waiting for the line, a draft would come back from the server. Nobody will answer it now. */
  private withdrawWaiting(): void {
    const isWaiting = ({ name, payload }: ClientEvent) => {
      const { roomID, draftMessage } = asRecord(payload);
      return name === 'draft' && roomID === this.state.roomID && Boolean(draftMessage);
    };
    if (!outbox.has(isWaiting)) return;
    outbox.remove(isWaiting);
    this.pushed.withdraw();
  }

  private chatDraft(): Draft | null {
    return this.state.chat.get('draftMessage') ?? null;
  }

  private currentDraft(): Draft | null {
    const { message, entities } = this.writtenText();
    const { replyMessage, forwardMessages, isPicking } = this.state.intent;
    const forwardMessageId = isPicking ? [] : forwardMessages.map(({ id }) => id);
    if (!message && !replyMessage && forwardMessageId.length === 0) return null;
    return {
      message,
      ...(entities.length > 0 && { entities: entities.map((entity) => omit(entity, isLeftOutOfDraft)) }),
      ...(forwardMessageId.length > 0 && { forwardMessageId }),
      ...(replyMessage && { repliedMessageId: replyMessage.id }),
    };
  }

  private pushDraft(draftMessage: Draft | null): void {
    const { roomID, chat, intent } = this.state;
    // With the whole messages, as the server will hand it back: the chat may be opened again before it has.
    this.draftMessage = draftMessage && {
      ...draftMessage,
      repliedMessage: intent.replyMessage?.attributes,
      forwardMessage: intent.isPicking ? [] : intent.forwardMessages.map(({ attributes }) => attributes),
    };
    chat.set({ draftMessage: this.draftMessage ?? undefined });
    this.pushed.add(draftMessage);
    const left = leftDrafts.get(roomID);
    if (hasLine()) leftDrafts.drop(roomID);
    else if (left) leftDrafts.set(roomID, { ...left, isReplaced: true });
    socketIOManager.push(roomID, 'draft', { roomID, draftMessage });
  }

  private handleInput(): void {
    if (!this.state.intent.edit) this.pushLater();
  }

  private pushLater(): void {
    clearTimeout(this.draftTimer);
    this.draftTimer = window.setTimeout(() => this.updateDraft(this.pushed.isUnanswered), DRAFT_TIMEOUT_MS);
    if (this.stopKeeping) return;
    const timer = setTimeout(() => this.keep(), KEEP_DELAY_MS);
    const releaseReload = pageReload.hold();
    this.stopKeeping = () => {
      this.stopKeeping = undefined;
      clearTimeout(timer);
      releaseReload();
    };
  }

  private keep(draftBefore?: string): void {
    this.stopKeeping?.();
    const text = this.writtenText();
    // An emptied field is worth keeping only against a draft that would fill it again.
    if (text.message || textOf(this.draftMessage)) keptTexts.set(this.state.roomID, { ...text, draftBefore });
    else keptTexts.drop(this.state.roomID);
  }

  private stopTimers(): void {
    clearTimeout(this.draftTimer);
    this.draftTimer = undefined;
    this.stopKeeping?.();
  }

  private handleOwnMessage(): void {
    this.pushed.expectRemoval();
    this.handleDraftChange(!this.chatDraft());
  }

  private handleServerDraft(draft: Draft | null): void {
    const isMessageLeaving = unsentMessages.inRoom(this.state.roomID).some(isLeaving);
    const isOurDoing = this.pushed.handleAnswer(draft, isMessageLeaving);
    this.handleDraftChange(isOurDoing);
    this.pushed.remember(draft);
  }

  private handleDraftChange(isOurDoing = false): void {
    const draft = this.chatDraft();
    if (this.isReleased || gistOf(draft) === gistOf(this.draftMessage)) return;
    const { isPicking, contact } = this.state.intent;
    const isTyped = this.draftTimer !== undefined || this.pushed.isUnanswered || this.editor.isComposing;
    if (isOurDoing || isTyped || isPicking || contact || this.hasLeft(draft)) {
      this.draftMessage = draft;
      this.pushLater();
    } else {
      keptTexts.drop(this.state.roomID);
      this.setDraft(draft);
    }
  }

  private setDraft(draft: Draft | null): void {
    const { edit } = this.state.intent;
    const markup = toMarkup(textOf(draft), draft?.entities);
    const forwardMessages = edit ? [] : modelsOf(draft?.forwardMessage);
    const [replyMessage] = forwardMessages.length > 0 ? [] : modelsOf(draft?.repliedMessage);
    this.draftMessage = draft;
    this.pushed.remember(draft);
    // A draft does not tell a forward's comment from what had waited here before it.
    const markupBefore = edit || forwardMessages.length > 0 ? markup : undefined;
    this.state.update({ replyMessage, forwardMessages, markupBefore });
    if (!edit) this.editor.fill(markup);
  }

  private handleDeleteDraft(): void {
    this.handleSent();
    this.setDraft(null);
  }
}

/** A mention's name stands in the text already. */
function isLeftOutOfDraft(value: unknown, name: string): boolean {
  return name === 'userName' || value === undefined;
}
