import { isEqual, throttle } from 'underscore';
import { ignoreEnter } from '../../components/focus';
import { CLIENT_ERROR } from '../../connection/rest';
import { currentOwner } from '../../connection/socket';
import { tell } from '../../core/alerts';
import { APP_EVENTS, createEvents, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { copyOf, type MessageModel, type MessageRecord } from '../../records/messages';
import { KEEP_DELAY_MS, keptEdits } from '../drafts/keptTexts';
import { type LeftEdit, type SavedEdit, unfinishedWork } from '../drafts/unfinishedWork';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, readMarkup, toMarkup, type WrittenText } from '../editor/WrittenText';
import type { ComposerState } from './ComposerState';
import { KEYBOARD_TYPES } from './keyboardTypes';

/** Whoever sends one message after the other begins the next one within it. */
const PAUSE_MS = 2000;

/** Sooner nobody has read that their words are back, and an Enter was meant for what the server was slow to answer. */
const REACTION_MS = 1000;

/** Of the open composers that can take words back, by user and room. */
const openModes = new Map<string, EditMode>();

/**
 * The edit of a message, which puts the field's text aside for as long as it lasts. No draft can hold its words, so page
 * storage does until the server has them.
 */
export class EditMode {
  private readonly listener = createEvents();
  private readonly keepInTurn = throttle(() => this.keep(), KEEP_DELAY_MS, { leading: false });
  private readonly holdReload = pageReload.createHold(() => this.keep());
  private readonly key = `${currentOwner()} ${this.state.roomID}`;
  private isReleased = false;
  /** There while something has just been sent, or the field emptied. */
  private untilPause?: number;
  /** That came before the pause. An edit must not open again under who is typing the next message. */
  private readonly refusals: (() => void)[] = [];

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
    private readonly settle: () => void,
  ) {
    if (!state.isReadOnly) openModes.set(this.key, this);
    this.listener
      .listenTo(editor.events, 'input', () => this.handleInput())
      .listenTo(eventBus, APP_EVENTS.MESSAGES_FETCHED, (records: MessageRecord[]) => this.handleFetched(records));
  }

  /** Goes on with words that the server has refused, or has not answered yet: a slip may show only now. */
  start(message: MessageModel): void {
    const kept = keptEdits.get(this.state.roomID, message.id);
    const saved = unfinishedWork.savedEdits.get(message.id);
    this.open(message);
    if (saved) this.editor.fill(saved.markup);
    else if (kept) this.editor.fill(toMarkup(kept.message, kept.entities, { withoutAddresses: true }), true);
  }

  /** `written` stays as text, below what was put aside. */
  leave(written = ''): void {
    const { edit, isNext, markupBefore = '', hasOwnWords, comment } = this.state.intent;
    if (!edit && !isNext) return;
    const forHere = joinMarkup(written, isNext && this.editor.getHtmlString());
    const own = { markupBefore: undefined, hasOwnWords: hasOwnWords || forHere !== '' };
    this.state.update({ edit: undefined, isNext: false, ...own });
    // With a comment from another chat it would go home, or leave.
    if (comment) comment.markupAside = joinMarkup(comment.markupAside, forHere);
    this.editor.fill(comment ? markupBefore : joinMarkup(markupBefore, forHere));
    if (edit) this.drop(edit);
  }

  /** A forward or a contact has been sent, and what it had put aside is in its place again. */
  beginNext(): void {
    this.state.update({ isNext: true, markupBefore: this.editor.getHtmlString() });
    this.editor.fill('');
    this.awaitPause();
  }

  /** After each send: the next message may follow at once, and must not begin in what was put aside. */
  awaitPause(): void {
    clearTimeout(this.untilPause);
    this.untilPause = window.setTimeout(() => {
      this.endPause();
      const { edit, isNext } = this.state.intent;
      if (!edit && isNext && !this.editor.hasText()) this.conclude();
    }, PAUSE_MS);
    if (!this.state.hasAnythingAside && !this.state.intent.edit) this.conclude();
  }

  /** The user closes it, perhaps because it stays open on a slow line after Enter. */
  close(): void {
    if (this.beingSaved) this.beingSaved.isLeft = true;
    this.leave();
  }

  /** Something else begins, or the message is gone: words that were written for it stay, unless the server gets them. */
  end(isDeleted = false): void {
    const { edit } = this.state.intent;
    const saved = this.beingSaved;
    if (saved && isDeleted) this.bringBack(saved.markup);
    else if (edit && !saved && this.editor.isChanged()) this.turnIntoText();
    else this.close();
  }

  turnIntoText(written = this.editor.getHtmlString()): void {
    this.leave(this.state.intent.edit && written);
  }

  /** A file has come. Words that are on their way to the server are not for its caption. */
  turnIntoCaption(): void {
    if (this.beingSaved) this.end();
    else this.turnIntoText();
  }

  /** Whether the server has taken the edit that is on its way. */
  get answer(): Promise<boolean> | undefined {
    return this.beingSaved?.answer;
  }

  /** The mode stays until the server has agreed. What is typed meanwhile is the next message. */
  save({ message, entities }: WrittenText): void {
    const { edit } = this.state.intent;
    if (!edit || this.beingSaved) return;
    this.keepInTurn.cancel();
    this.keep();
    let resolve = (_isTaken: boolean) => {};
    const answer = new Promise<boolean>((settle) => {
      resolve = settle;
    });
    const markup = this.editor.getHtmlString();
    const earlier = unfinishedWork.savedEdits.get(edit.id)?.answer;
    const saved: SavedEdit = { message: edit, latest: copyOf(edit), markup, text: message, answer, resolve };
    unfinishedWork.savedEdits.set(edit.id, saved);
    this.state.update({ isNext: true });
    this.editor.fill('');
    this.awaitPause();
    const send = () => {
      edit.update(message, entities, {
        success: () => this.present.finish(saved),
        error: (_message, { status }) => this.present.handleRefusal(saved, status),
      });
    };
    // One that overtook it would be undone by it.
    if (earlier) void earlier.then(send);
    else send();
  }

  /** For when its chat is left. */
  release(): LeftEdit | undefined {
    this.endPause();
    const { edit } = this.state.intent;
    this.listener.stopListening();
    this.keepInTurn.cancel();
    this.holdReload(false);
    this.isReleased = true;
    if (openModes.get(this.key) === this) openModes.delete(this.key);
    if (!edit) return undefined;
    this.keep();
    const saved = this.beingSaved;
    if (!saved && !this.editor.isChanged()) return undefined;
    return { message: copyOf(edit), markup: saved?.markup ?? this.editor.getHtmlString(), saved };
  }

  resume({ message, markup, isDeleted, saved }: LeftEdit): void {
    this.open(message);
    message.release();
    // The edit may have been saved since the chat was left.
    if (this.isSame(markup, saved?.isTaken ? saved.markup : this.editor.getHtmlString())) this.leave();
    else this.editor.fill(markup, true);
    const { edit } = this.state.intent;
    const isOnItsWay = saved && saved.isTaken === undefined;
    if (edit && isOnItsWay) {
      saved.message = edit;
      this.state.update({ isNext: true });
      this.editor.fill('');
    }
    if (isDeleted) this.end(true);
  }

  /** The chat may have been left and opened again since. */
  private get present(): EditMode {
    return (this.isReleased && openModes.get(this.key)) || this;
  }

  private get beingSaved(): SavedEdit | undefined {
    const { edit } = this.state.intent;
    const saved = unfinishedWork.savedEdits.get(edit?.id ?? '');
    return saved?.message === edit ? saved : undefined;
  }

  private open(message: MessageModel): void {
    const edit = copyOf(message);
    this.state.update({ edit, markupBefore: this.editor.getHtmlString() });
    this.listener.listenTo(edit, 'change:message', () => this.handleChange(edit));
    this.show(message);
    this.editor.focusEnd();
  }

  private show(message: MessageModel): void {
    const markup = toMarkup(message.getMessage(), message.get('entities'), { withoutAddresses: true });
    // Typing on at the end must not lengthen a hashtag, or open the list of people for a word with an "@".
    this.editor.fill(/[@#]/.test(message.getMessage()) && !markup.endsWith(' ') ? `${markup} ` : markup);
  }

  private showChanged(message: MessageModel, markup: string): void {
    this.show(message);
    this.editor.fill(markup, true);
  }

  private handleInput(): void {
    const { edit, isNext } = this.state.intent;
    if (edit && !isNext) this.keepSoon();
    if (!edit && isNext && !this.editor.hasText()) this.awaitPause();
  }

  /** The first page after a start tells what the message says by now. */
  private handleFetched(records: MessageRecord[]): void {
    const { edit } = this.state.intent;
    const record = records.find(({ _id }) => _id === edit?.id);
    if (record) edit?.set(record);
  }

  /** The server may have taken an edit whose answer was lost, or came after a quit. What is typed next is no part of it. */
  private handleChange(edit: MessageModel): void {
    const { intent } = this.state;
    const isWritten = intent.edit === edit && !intent.isNext && this.editor.isChanged();
    if (isWritten && this.says(edit, this.editor.getHtmlString())) this.conclude();
  }

  private conclude(): void {
    this.leave();
    // What was put aside does not leave by an impatient one.
    ignoreEnter(REACTION_MS);
    this.settle();
  }

  /** Words that no message takes any more. Who is writing on ends that by an Enter of their own. */
  private bringBack(markup: string): void {
    if (!this.editor.hasText()) ignoreEnter();
    this.turnIntoText(markup);
  }

  private says(message: MessageModel, markup: string): boolean {
    return this.isSame(markup, toMarkup(message.getMessage(), message.get('entities'), { withoutAddresses: true }));
  }

  /** The server has them trimmed, and with their hashtags marked. */
  private isSame(...markups: [string, string]): boolean {
    const [one, other] = markups.map((markup) => readMarkup(markup, this.state.roomID));
    return isEqual(one, other);
  }

  private noteAnswer(saved: SavedEdit, isTaken: boolean): void {
    saved.isTaken = isTaken;
    saved.latest.release();
    saved.resolve(isTaken);
    if (unfinishedWork.savedEdits.get(saved.latest.id) === saved) unfinishedWork.savedEdits.delete(saved.latest.id);
  }

  private endPause(): void {
    clearTimeout(this.untilPause);
    this.untilPause = undefined;
    for (const handle of this.refusals.splice(0)) handle();
  }

  private handleRefusal(saved: SavedEdit, status: number): void {
    if (this.untilPause && this.state.intent.edit === saved.message && !this.editor.hasText()) {
      this.refusals.push(() => this.handleRefusal(saved, status));
      return;
    }
    if (this.says(saved.latest, saved.markup)) {
      // Only the answer was lost.
      this.finish(saved);
      return;
    }
    this.noteAnswer(saved, false);
    // The message was deleted while the program was closed or the line cut. No server would take the edit.
    const isMissing = status === CLIENT_ERROR.NOT_FOUND;
    if (this.state.intent.edit === saved.message) this.goOn(saved, isMissing);
    else if (saved.isLeft) this.takeBack(saved, isMissing);
    tell('error', 'try-later');
  }

  private finish(saved: SavedEdit): void {
    this.noteAnswer(saved, true);
    const { message, text } = saved;
    if (this.isReleased) {
      const { roomID } = this.state;
      // Words that have been written since are still to be saved.
      if (keptEdits.get(roomID, message.id)?.message === text) unfinishedWork.dropEdit(roomID, message.id);
      return;
    }
    if (this.state.intent.edit !== message) return;
    if (this.editor.hasText() || (this.untilPause && this.state.hasAnythingAside)) {
      // What was put aside does not leave with it.
      this.state.update({ edit: undefined });
      this.drop(message);
    } else {
      this.conclude();
    }
  }

  private goOn({ message, markup }: SavedEdit, isMissing: boolean): void {
    if (isMissing) {
      this.bringBack(markup);
    } else if (this.editor.hasText()) {
      // The rest of a sentence must not land in the edited message, whose words are kept.
      this.state.update({ edit: undefined });
    } else {
      const markupBefore = joinMarkup(this.state.intent.markupBefore, this.editor.getHtmlString());
      this.state.update({ isNext: false, markupBefore });
      this.showChanged(message, markup);
    }
    this.settle();
  }

  /** Something else has begun since. The words wait until their message is edited, or the chat opened, again. */
  private takeBack({ latest, markup }: SavedEdit, isMissing: boolean): void {
    // Later words for the same message follow.
    if (unfinishedWork.savedEdits.has(latest.id)) return;
    const { isBorrowed, intent, keyboardType, roomID } = this.state;
    const isChosenAgain = intent.edit?.id === latest.id;
    if (isChosenAgain && !intent.isNext && !this.editor.isChanged()) this.showChanged(latest, markup);
    // It has gone on from these words.
    if (isChosenAgain || keptEdits.get(roomID, latest.id)) return;
    const isIdle = keyboardType === KEYBOARD_TYPES.DEFAULT && !isBorrowed && !this.editor.isChanged();
    if (this.isReleased || !(isMissing || isIdle)) {
      this.keepFor(latest, markup);
      return;
    }
    if (!isMissing) {
      this.open(latest);
      this.editor.fill(markup, true);
      this.keep();
    } else if (isBorrowed) this.state.update({ markupBefore: joinMarkup(intent.markupBefore, markup) });
    // Above what may be being typed.
    else this.editor.fill(joinMarkup(markup, this.editor.getHtmlString()));
    this.settle();
  }

  private keepSoon(): void {
    this.holdReload(true);
    this.keepInTurn();
  }

  private keep(): void {
    this.holdReload(false);
    const { edit, isNext } = this.state.intent;
    // The words that are on their way are kept.
    if (!edit || isNext) return;
    if (this.editor.isChanged()) this.keepFor(edit, this.editor.getHtmlString());
    else this.drop(edit);
  }

  private drop({ id }: MessageModel): void {
    this.holdReload(false);
    keptEdits.drop(this.state.roomID, id);
  }

  private keepFor({ attributes: record }: MessageModel, markup: string): void {
    const { roomID } = this.state;
    keptEdits.set(roomID, { record, ...readMarkup(markup, roomID) });
  }
}
