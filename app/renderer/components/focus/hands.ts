import { canTakeKeys, isField } from './fields';
import { messageField, messageFieldAround } from './messageField';

/** Two presses of Enter within it, at two places, are one: nobody has read yet what the second would do. */
const DOUBLE_PRESS_MS = 500;

const IMPATIENCE_MS = 2000;

/** Sooner than that, nobody has seen that something has gone by itself, and gone on to what lay beneath. */
const NOTICE_MS = 1000;

const PRESS = /^((pointer|mouse)(down|up)|(aux|dbl)?click|contextmenu|drop)$/;
const KEY = /^(key(down|press|up)|(before)?input|change|submit|cut|copy|paste)$/;

/** The last thing that the user did. The next one takes its place whole; what is typed belongs to it. */
interface Act {
  /** No key has led on yet. */
  isPress: boolean;
  /** Where it was meant to act: by a press, Enter, Escape or whatever else leads on. */
  place?: Element;
  /** The user is in the middle of it. It may have been begun in a field that has gone by itself. */
  text?: { field: Element; isCarriedOver: boolean };
  /** It has led out of a text. */
  endsText?: boolean;
  /** What happens now is the answer to it. */
  isNew?: boolean;
  at: number;
}

let last: Act = { isPress: false, at: 0 };
/** There code has put the keyboard after a press, and no key has led on yet. */
let offered: Element | undefined;
/** The message field in which the user writes one message after the other. */
let message: Element | null = null;
/** An Enter at another place than this one is none, for as long as no other key has been pressed. */
let entered:
  | { place: Element; until: number; hasGone?: boolean; escapeUntil?: number; messageUntil?: number }
  | undefined;

function act(next: Omit<Act, 'at'>): void {
  last = { ...next, isNew: true, at: performance.now() };
  const own = last;
  setTimeout(() => {
    own.isNew = false;
  });
}

export const isOffered = (element: Element) => element === offered;

export function offer(element: Element, turn: 'key' | 'press' | undefined): void {
  offered = (turn ? turn === 'press' : last.isPress) ? element : undefined;
}

export function goOnByKey(): void {
  last.isPress = false;
  offered = undefined;
}

/** The engine names the event that it is handing out, also to promises that go on within the same turn. */
export function usersTurn(): 'key' | 'press' | undefined {
  const { type = '', detail } = (window.event ?? {}) as Partial<MouseEvent>;
  // A click that a key has made counts no presses.
  if (KEY.test(type) || (type === 'click' && detail === 0)) return 'key';
  return PRESS.test(type) ? 'press' : undefined;
}

/** A press or key whose answer takes a moment. It is awaited until the user does something else. */
export interface Wish {
  turn: 'key' | 'press';
  act: Act;
}

export function currentWish(): Wish | undefined {
  const turn = usersTurn();
  return turn && { turn, act: last };
}

export const awaitedTurn = (wish: Wish | undefined) => (wish?.act === last ? wish.turn : undefined);

/** The user is in the middle of a text whose field has gone by itself. */
export const isCutShort = () => last.text !== undefined && !canTakeKeys(last.text.field);

/** The same between two messages, and for as long as the user types on and sees nothing of it. */
export const isMessageLost = () => message !== null && !canTakeKeys(message);

/** The last thing that the user did was to write here, or to go here. */
export const isInUse = (field: Element) => last.text?.field === field || field.contains(last.place ?? null);

/** A slow answer must not lead away from there. */
export function isInField(): boolean {
  const focused = document.activeElement;
  return focused !== null && isField(focused) && isInUse(focused);
}

/** No other chat may take the place of this one. */
export function isInMessage(): boolean {
  const field = messageField();
  return field !== undefined && isInUse(field);
}

/** An Escape in the middle of a text is for its field. */
export const isEscapeOfText = () => last.endsText === true;

/** The next keys begin something new. */
export function stopWriting(): void {
  last.text = undefined;
}

export function goTo(place: Element | undefined, isPress = last.isPress): void {
  act({ isPress, place, endsText: place && last.text?.field === document.activeElement });
  entered = undefined;
  // An Enter that is pressed nowhere begins nothing new.
  if (!place || canTakeKeys(place)) message = null;
}

const isUsed = (place: Element) => Boolean(last.place && (place.contains(last.place) || last.place.contains(place)));

/** What had the keyboard has gone. If by itself, an Enter or Escape that was meant for it must not act elsewhere. */
export function noteLoss(place: Element): void {
  if (!last.isNew && !isUsed(place)) ignoreKeys(place);
}

/** The same of a dialog or menu, which may go as the answer to what has been pressed there. */
export function noteEnd(dialog: Element): void {
  const now = performance.now();
  const waitedMs = isUsed(dialog) ? now - last.at : Number.POSITIVE_INFINITY;
  if (last.isNew || waitedMs < DOUBLE_PRESS_MS) return;
  // Whoever waits for a slow answer may press once more just as it comes, and goes on as soon as they have seen it.
  ignoreKeys(dialog, waitedMs < IMPATIENCE_MS ? now + DOUBLE_PRESS_MS : undefined);
}

function ignoreKeys(place: Element, until?: number): void {
  const { messageUntil } = entered ?? {};
  entered = { place, until: until ?? performance.now() + NOTICE_MS, hasGone: until === undefined, messageUntil };
  ignoreEscape();
}

/** What an Escape would have put away, or what lay over the chat, has gone. If by itself, the next one was meant for it. */
export function ignoreEscape(): void {
  if (last.isNew) return;
  entered = { place: document.documentElement, until: 0, ...entered, escapeUntil: performance.now() + NOTICE_MS };
}

/** Whether this Enter was not meant for what would hear it now. */
export function isStrayEnter(event: KeyboardEvent, place: Element, isUnread: boolean): boolean {
  const isSecondHalf = entered !== undefined && entered.place !== place && event.timeStamp < entered.until;
  const messageUntil = entered?.messageUntil ?? 0;
  const wouldSendUnseen = event.timeStamp < messageUntil && messageFieldAround(place) !== null;
  // Whoever has written or pressed something in a dialog has read it.
  const isTooSoon = isSecondHalf || (isUnread && last.text?.field !== document.activeElement && last.place !== place);
  const isStray = event.repeat || isCutShort() || last.text?.isCarriedOver || isTooSoon || wouldSendUnseen;
  goTo(place);
  message ??= messageFieldAround(place);
  // The second half of a stray one is as stray.
  const until = event.timeStamp + DOUBLE_PRESS_MS;
  entered = { place: isStray ? document.documentElement : place, until, messageUntil };
  return isStray;
}

/** Whether this Escape was meant for what has just gone by itself. The next one is not. */
export function isStrayEscape(event: KeyboardEvent): boolean {
  const isStray = event.timeStamp < (entered?.escapeUntil ?? 0);
  if (isStray) entered = undefined;
  return isStray;
}

/**
 * What stands in the message field now has come by itself, while the user may still wait for the answer to the last Enter.
 * Elsewhere they go on.
 */
export function ignoreEnter(forMs = IMPATIENCE_MS): void {
  entered = { place: document.documentElement, until: 0, ...entered, messageUntil: performance.now() + forMs };
}

/** In the page, arrows may still be meant for a menu that has gone by itself, and so is the Enter behind them. */
export function noteKey(isArrowInPage: boolean): void {
  act(last);
  if (isArrowInPage && entered?.hasGone && last.at < entered.until) entered.until = last.at + NOTICE_MS;
  else entered = undefined;
}

/** Nobody leaves the field that they are writing in by a press there. */
export function notePress(place: Element): void {
  if (last.text?.field.contains(place)) act({ ...last, isPress: true });
  else goTo(place, true);
}

export function noteText(event: Event): void {
  // Files, ticks and choices are no text.
  if (!(event instanceof InputEvent) || !isField(event.target as Element)) return;
  const field = event.target as Element;
  last.text = { field, isCarriedOver: last.text?.isCarriedOver || (isCutShort() && field === messageField()) };
  message = messageFieldAround(field);
  entered = undefined;
}
