import { isEmpty, isEqual, omit, pick } from 'underscore';
import { asRecord } from '../../connection/session';
import { type ClientEvent, currentOwner, outbox, socketIOManager } from '../../connection/socket';
import { createEvents } from '../../core/bus';
import { decryptText } from '../../core/cipher';
import { pageReload } from '../../core/connectivity';
import { unsentMessages } from '../../message-actions';
import type { ChatModel, Draft } from '../../records/chats';
import { MESSAGE_SENDER_TYPE, type MessageAttributes } from '../../records/messages';
import type { WrittenText } from '../editor/WrittenText';
import { type DraftDecision, type DraftFacts, decideDraft, gistOf, textOf } from './decideDraft';
import { draftAbove, draftText, joinDrafts } from './joinDrafts';
import { KEEP_DELAY_MS, keptDraft, keptTexts } from './keptTexts';
import { DRAFT_TIMEOUT_MS, PushedDrafts } from './PushedDrafts';

/** The composer of the open chat, as its draft sees it. */
export interface DraftField {
  readonly isComposing: boolean;
  /** Words for other chats stand there. */
  readonly isLent: boolean;
  read(): Draft | null;
  show(draft: Draft | null): void;
  clear(): void;
  /** Only the text: a reply or a forward stays. */
  fill(draft: Draft): void;
  /** Another device's words, above those that stand here. */
  addAbove(draft: Draft): void;
  /** What it answers or forwards, unless something else is answered or forwarded by now. */
  addMessages(draft: Draft): void;
}

const gistOfMessage = ({ message, repliedMessageId }: MessageAttributes) =>
  gistOf({ message: message && decryptText(message), repliedMessageId });

/** A forward ends no draft on the server. */
const isLeaving = ({ isSending, isFileUploading, senderType }: MessageAttributes) =>
  Boolean(isSending && !isFileUploading) && senderType !== MESSAGE_SENDER_TYPE.FORWARD;

/** By then another device has been heard, also on a slow line. */
const GIVE_BACK_MS = 3000;

const messageIdsOf = (draft: Draft | null): Draft => pick(draft ?? {}, 'repliedMessageId', 'forwardMessageId');

const hasMessages = (draft: Draft | null) => !isEmpty(draft?.repliedMessage) || !isEmpty(draft?.forwardMessage);

/** The server cuts the line for a longer one, again and again. It stays on this machine. */
const MAX_PUSHED_LETTERS = 250_000;

/** A draft as it is pushed: the server hands it back with whole messages, and does not know what a forward hides. */
const withoutRecords = (draft: Draft | null) =>
  draft && omit(draft, 'repliedMessage', 'forwardMessage', 'isHiddenLabel', 'isHiddenNameSender');

const isSame = (one: Draft | null, other: Draft | null) => isEqual(withoutRecords(one), withoutRecords(other));

/**
 * What the user has written for one chat, whether or not that is open. It is in the server's draft, or on its way there
 * and meanwhile in page storage. What the server says of the draft costs neither newer words here nor another device's:
 * `decideDraft` tells them apart.
 */
export class RoomDraft {
  private readonly owner = currentOwner();
  private readonly listener = createEvents();
  private readonly roomID: string;
  private field?: DraftField;
  /** As last read from the field. */
  private written: Draft | null;
  /** What it answers or forwards, while only the server has the messages themselves. */
  private messageIds?: Draft;
  /** The chat's draft as last pushed or heard of. */
  private known: Draft | null;
  private readonly pushed: PushedDrafts;
  /** A message has left since the last push. The server ends the draft for it, and is then given what stands here. */
  private isRemovalDue = false;
  /** The line is back, and it is not known yet what another device has written meanwhile. */
  private isReturning = false;
  private pushTimer?: number;
  /** The server is about to tell of the draft's end. */
  private endTimer?: number;
  /** It has ended the draft for a photo from another device, and is about to be given the words again. */
  private giveBackTimer?: number;
  /** It has told of that end. Another one is the user's. */
  private isEndHeard = false;
  /** The server held this until then. What has ended it is not known yet: perhaps it was sent or removed elsewhere. */
  private doubted?: { gist: string; since: number };
  /** There while typed text waits to be kept; the page's reload waits with it. */
  private stopKeeping?: () => void;

  constructor(private chat: ChatModel) {
    this.roomID = chat.roomID ?? '';
    const stored = keptTexts.get(this.roomID);
    // Since before the page was left, it has waited for the line.
    const kept = stored?.gists && stored;
    const told = this.chatDraft();
    const unsent = unsentMessages.inRoom(this.roomID).map(gistOfMessage);
    // A message that has not arrived left its own text as the draft.
    this.known = kept || unsent.includes(gistOf(told)) ? null : told;
    this.written = kept ? keptDraft(kept, told) : this.known;
    if (kept && !hasMessages(this.written)) this.messageIds = messageIdsOf(this.written);
    this.pushed = new PushedDrafts([...(kept?.gists ?? [gistOf(told)]), ...unsent], chat.get('lastUpdate'));
  }

  /** Nothing is under way with which the server's word would have to be compared. */
  get isSettled(): boolean {
    if (this.field || this.isReturning || this.pushTimer !== undefined || this.isGivingBack) return false;
    if (this.doubtedSince !== undefined) return false;
    return this.pushed.phase === 'answered' && unsentMessages.inRoom(this.roomID).length === 0;
  }

  /** After an outage, the server may hold something else than what is written here. */
  get mayDiffer(): boolean {
    return !this.chat.isReadOnlyChat() && (!this.isSettled || this.written !== null);
  }

  /** Named by what page storage holds, while the server has not told of it yet. */
  get awaitedReplyId(): unknown {
    return this.messageIds?.repliedMessageId;
  }

  get awaitsForward(): boolean {
    return !isEmpty(this.messageIds?.forwardMessageId);
  }

  /** When the server was last known to hold what is written here. */
  get heldAt(): number | undefined {
    return this.read() ? (this.doubtedSince ?? this.pushed.toldAt) : undefined;
  }

  /** Nothing once the user has gone on here: then the words are meant to stand. */
  get doubtedSince(): number | undefined {
    return this.doubted?.gist === gistOf(this.read()) ? this.doubted?.since : undefined;
  }

  /** The chat's record may be replaced by another one while it is open. */
  followChat(chat: ChatModel): void {
    this.chat = chat;
    chat.injectDraftObj();
    // The records hear an event first. A moment later it is known which event it was.
    this.listener.stopListening();
    this.listener.listenTo(chat, 'change:draftMessage', () => queueMicrotask(() => this.handleDraftChange()));
  }

  open(field: DraftField, chat: ChatModel): void {
    this.close();
    this.followChat(chat);
    // It has been written on elsewhere a moment ago.
    if (this.pushTimer !== undefined) this.updateDraft();
    const told = this.chatDraft();
    const decision = this.decide(told, 'entry');
    this.field = field;
    // What the server has told may agree with an earlier push, and the latest be still on its way.
    const isOurs = decision === 'keep' || gistOf(this.written) !== gistOf(told);
    if (decision === 'show') {
      // What page storage holds stays there: it may have been written since, and is compared below.
      this.known = told;
      this.show(told);
    } else {
      field.show(isOurs ? this.written : told);
      this.apply(decision, told);
    }
    if (!this.isGivingBack) this.restoreKept();
  }

  /** The chat is left. Another composer may have taken over by then. */
  close(field = this.field): void {
    if (!field || field !== this.field) return;
    this.listener.stopListening();
    this.updateDraft();
    this.field = undefined;
  }

  /** `isInDoubt`: the server may lack the draft that it was given, so an equal one is pushed too. */
  updateDraft(isInDoubt = this.isGivingBack): void {
    this.stopTimers();
    if (currentOwner() !== this.owner) return;
    if (this.isReturning) {
      this.keep();
      return;
    }
    const draft = this.read();
    const isKnown = isSame(draft, this.known) && !(draft && (isInDoubt || this.isRemovalDue));
    this.isRemovalDue = false;
    const isTooLong = textOf(draft).length > MAX_PUSHED_LETTERS;
    const isWithheld = !isKnown && (isTooLong || this.chat.isReadOnlyChat());
    // Too long, or the user has just become a reader: the text waits in page storage until a draft can be pushed again.
    if (isWithheld) this.pushed.withhold();
    else if (!isKnown) this.pushDraft(draft);
    else if (this.pushed.phase === 'withheld') this.pushed.withdraw();
    // Until the server has answered, the text may have been lost on its way.
    if (this.pushed.phase !== 'answered') this.keep(isWithheld ? textOf(this.known).trim() : undefined);
    else if (draft || !this.pushed.holdsText) keptTexts.drop(this.roomID);
    // So may the message that it has become. The next start must know what the server still holds of that.
    else this.endTimer = window.setTimeout(() => this.keep(), KEEP_DELAY_MS);
  }

  pushLater(): void {
    this.doubted = undefined;
    if (this.isGivingBack) {
      this.stopGivingBack();
      this.isRemovalDue = true;
    }
    clearTimeout(this.pushTimer);
    this.pushTimer = window.setTimeout(() => this.updateDraft(this.pushed.phase !== 'answered'), DRAFT_TIMEOUT_MS);
    if (this.stopKeeping) return;
    const timer = setTimeout(() => this.keep(), KEEP_DELAY_MS);
    // To the server, too: page storage may have no room.
    const releaseReload = pageReload.hold(() => this.updateDraft());
    this.stopKeeping = () => {
      this.stopKeeping = undefined;
      clearTimeout(timer);
      releaseReload();
    };
  }

  /** The text leaves as a message. The server ends the draft by itself, but only once that message has reached it. */
  handleSent(reachesServerNow = true): void {
    this.stopTimers();
    keptTexts.drop(this.roomID);
    this.withdrawWaiting();
    if (this.known && !reachesServerNow) {
      this.pushDraft(null);
      // Page storage remembers the end until the server has answered.
      this.handleMessage();
    }
    this.known = null;
    this.written = null;
    this.doubted = undefined;
    this.messageIds = undefined;
    this.chat.unset('draftMessage');
  }

  /**
   * Its text is written on as the comment of a forward, or has been sent as that. False when another device has changed it
   * meanwhile. What that has added above stays.
   */
  followComment(before: string, written?: WrittenText): boolean {
    const above = draftAbove(this.read(), before);
    if (above === undefined) return false;
    if (written) {
      this.written = above ? joinDrafts(above, draftText(written), this.roomID) : draftText(written);
      this.pushLater();
    } else if (above) {
      this.written = above;
      this.updateDraft();
    } else {
      this.handleSent(false);
    }
    return true;
  }

  /** What was sent from here has not left after all, and stands above what has been written since. */
  takeBack(draft: Draft): void {
    if (this.field) {
      this.field.addAbove(draft);
      this.field.addMessages(draft);
    } else this.written = joinDrafts(draft, this.written, this.roomID);
    this.updateDraft(true);
  }

  /** The chat is gone, or all that was written in it. */
  handleDeleteDraft(): void {
    this.handleSent();
    this.field?.clear();
  }

  /** A message leaves, perhaps because its upload has ended only now. What stands here leaves right behind it. */
  handleMessage(isWordless = false): void {
    if (!isWordless) this.doubted = undefined;
    if (this.isRemovalDue) return;
    this.isRemovalDue = true;
    // By then, the field no longer holds the message's own text.
    queueMicrotask(() => this.updateDraft());
  }

  /**
   * A message from another of the user's devices. Words that it does not hold have not left with it, though the server ends
   * the draft. They are given back after a pause: that device may write on or send them, and a third one hold newer words.
   */
  handleForeignMessage(isWordless: boolean): void {
    const { isGivingBack } = this;
    if (!isWordless) {
      this.stopGivingBack();
      // The server has no draft left to end, and tells of none.
      if (isGivingBack) this.handleServerDraft(null);
    } else if (this.pushTimer !== undefined) {
      // What is being written here is newer than all.
      this.handleMessage();
    } else if (textOf(this.read())) {
      clearTimeout(this.giveBackTimer);
      this.giveBackTimer = window.setTimeout(() => this.giveBack(), GIVE_BACK_MS);
      this.keep();
    }
  }

  handleServerDraft(told: Draft | null): void {
    if (!told && this.isGivingBack && !this.isEndHeard) {
      this.isEndHeard = true;
      return;
    }
    this.stopGivingBack();
    // Of what the server says after an outage, the first word counts, unless it only ends the draft for a message of ours.
    if (this.isReturning && (told || !this.isRemovalDue)) this.handleReturn(told);
    this.takeMessages(told);
    const { held } = this.pushed;
    const decision = this.decide(told, 'notice');
    this.pushed.handleNotice(told);
    this.apply(decision, told);
    // Another device was faster than that message, for which the server ends its draft.
    if (decision === 'show' && told && this.isMessageLeaving()) this.handleMessage();
    // The entry that is on its way may have been read before this notice.
    if (this.isReturning) this.pushed.held = new Set([...held, ...this.pushed.held]);
  }

  /**
   * Nothing is pushed until the answer gets the draft that the server holds after an outage, and whether it has ended the
   * former one for a message that cannot have been it. If that is only a guess, `explainEnd` follows.
   */
  awaitReturn(): (told: Draft | null | undefined, isForOther?: boolean, isGuess?: boolean) => void {
    this.isReturning = true;
    return (told, isForOther = false, isGuess = false) => {
      // The server has told of newer words by itself.
      if (!this.isReturning) return;
      const { heldAt: since = 0 } = this;
      // Newer words stay in any case.
      const isAtStake = isGuess && told === null && this.decide(told, 'return') === 'show';
      if (isAtStake) this.doubted = { gist: gistOf(this.read()), since };
      this.isRemovalDue ||= isForOther;
      this.handleReturn(told);
    };
  }

  /** Words that were sent or removed elsewhere go now, unless the user has gone on here. */
  explainEnd(isForOther: boolean): void {
    if (this.doubtedSince === undefined || (!isForOther && this.field?.isLent)) return;
    this.doubted = undefined;
    if (isForOther) return;
    this.written = null;
    this.messageIds = undefined;
    this.field?.show(null);
    this.updateDraft();
  }

  /** In page storage, until the server has handed it back. */
  keep(draftBefore?: string): void {
    this.stopKeeping?.();
    if (currentOwner() !== this.owner) return;
    const draft = withoutRecords(this.read());
    const message = textOf(draft);
    const { held } = this.pushed;
    // An emptied field is worth keeping only against a draft that would fill it again.
    if (gistOf(draft) === gistOf(null) && !textOf(this.known) && !this.pushed.holdsText) keptTexts.drop(this.roomID);
    else keptTexts.set(this.roomID, { ...draft, message, draftBefore, gists: [...held] });
  }

  private handleReturn(told: Draft | null | undefined): void {
    if (!this.isReturning) return;
    if (this.field?.isComposing) {
      setTimeout(() => this.handleReturn(told), KEEP_DELAY_MS);
      return;
    }
    this.isReturning = false;
    if (told === undefined) return;
    this.takeMessages(told);
    const decision = this.decide(told, 'return');
    this.pushed.withdraw();
    this.pushed.adopt(told);
    if (told && decision === 'join') {
      if (this.field) this.field.addAbove(told);
      else this.written = joinDrafts(told, this.written, this.roomID);
    }
    this.known = told;
    if (decision === 'show') this.show(told);
    this.updateDraft();
  }

  private get isGivingBack(): boolean {
    return this.giveBackTimer !== undefined;
  }

  /** Without a line, what has been sent elsewhere is asked for first when it is back. */
  private giveBack(): void {
    this.isReturning ||= !socketIOManager.isConnected;
    this.updateDraft();
  }

  private stopGivingBack(): void {
    clearTimeout(this.giveBackTimer);
    this.giveBackTimer = undefined;
    this.isEndHeard = false;
  }

  private decide(told: Draft | null, source: DraftFacts['source']): DraftDecision {
    return decideDraft(this.facts(told, source));
  }

  private facts(told: Draft | null, source: DraftFacts['source']): DraftFacts {
    const { phase, past, held } = this.pushed;
    return {
      told,
      source,
      known: this.known,
      written: this.read(),
      push: phase,
      past: source === 'return' ? held : past,
      isRemovalDue: this.isRemovalDue,
      isTyping: this.pushTimer !== undefined || Boolean(this.field?.isComposing),
      isFieldLent: Boolean(this.field?.isLent),
    };
  }

  private apply(decision: DraftDecision, told: Draft | null): void {
    if (decision === 'agree') return;
    // The answer to the latest push is on its way.
    if (decision === 'keep' && this.pushed.phase === 'awaited') return;
    this.known = told;
    if (decision === 'show') {
      keptTexts.drop(this.roomID);
      this.show(told);
    } else if (this.field) {
      this.pushLater();
    } else {
      this.updateDraft();
    }
  }

  private show(draft: Draft | null): void {
    this.doubted = undefined;
    this.written = draft;
    this.pushed.adopt(draft);
    this.field?.show(draft);
  }

  private read(): Draft | null {
    if (!this.field) return this.written;
    const draft = this.field.read();
    if (hasMessages(draft)) this.messageIds = undefined;
    this.written = isEmpty(this.messageIds) ? draft : { ...draft, ...this.messageIds };
    return this.written;
  }

  private takeMessages(told: Draft | null): void {
    const { field, messageIds } = this;
    if (!field || !messageIds || !told || gistOf(messageIdsOf(told)) !== gistOf(messageIds)) return;
    this.messageIds = undefined;
    // None if they have been deleted: then the server tells of them by their ids alone.
    field.addMessages(told);
  }

  private chatDraft(): Draft | null {
    return this.chat.get('draftMessage') ?? null;
  }

  private isMessageLeaving(): boolean {
    return unsentMessages.inRoom(this.roomID).some(isLeaving);
  }

  /** What the records say, after an event or a fetched entry. */
  private handleDraftChange(): void {
    const told = this.chatDraft();
    // After an outage it is the comparison that counts: an entry may have been read before.
    if (this.field && !this.isReturning) this.apply(this.decide(told, 'entry'), told);
  }

  private restoreKept(): void {
    const kept = keptTexts.get(this.roomID);
    if (!kept) return;
    const { message, entities, draftBefore, gists } = kept;
    const draftNow = textOf(this.known).trim();
    const text = { message, entities };
    const past = new Set(gists ?? [gistOf(this.known)]);
    const decision = decideDraft({ ...this.facts(this.known, 'return'), written: text, push: 'overdue', past });
    // Another device has written since.
    if (decision === 'show' || (draftNow && draftNow !== (draftBefore ?? draftNow))) {
      keptTexts.drop(this.roomID);
      return;
    }
    this.field?.fill(decision === 'join' ? joinDrafts(this.known, text, this.roomID) : text);
    this.pushLater();
  }

  private pushDraft(draft: Draft | null): void {
    const { roomID, chat } = this;
    this.known = draft;
    chat.set({ draftMessage: draft ?? undefined });
    this.pushed.add(draft, socketIOManager.isLoginned);
    socketIOManager.push(roomID, 'draft', { roomID, draftMessage: withoutRecords(draft) });
  }

  /** Still waiting for the line, a draft would come back from the server. Nobody will answer it now. */
  private withdrawWaiting(): void {
    const isWaiting = ({ name, payload }: ClientEvent) => {
      const { roomID, draftMessage } = asRecord(payload);
      return name === 'draft' && roomID === this.roomID && Boolean(draftMessage);
    };
    if (!outbox.has(isWaiting)) return;
    outbox.remove(isWaiting);
    this.pushed.withdraw();
  }

  /** Also when its session is over: by then, newer words may stand there. */
  stopTimers(): void {
    clearTimeout(this.pushTimer);
    clearTimeout(this.endTimer);
    this.stopGivingBack();
    this.pushTimer = undefined;
    this.stopKeeping?.();
  }
}
