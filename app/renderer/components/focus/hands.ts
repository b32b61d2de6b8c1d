import { canTakeKeys, isField } from './fields';
import { messageField, messageFieldAround } from './messageField';

/** Two presses of Enter within it, at two places, are one: nobody has read yet what the second would do. */
const DOUBLE_PRESS_MS = 500;

export const IMPATIENCE_MS = 2000;

/** Sooner than that, nobody has seen that something has gone by itself, and gone on to put away what lay beneath. */
const NOTICE_MS = 1000;

const PRESS = /^((pointer|mouse)(down|up)|(aux|dbl)?click|contextmenu|drop)$/;
const KEY = /^(key(down|press|up)|(before)?input|change|submit|cut|copy|paste)$/;

let isPressLast = false;
/** There code has put the keyboard after a press, and no key has led on yet. */
let offered: Element | undefined;
export const isOffered = (element: Element) => element === offered;

export function offer(element: Element, turn: 'key' | 'press' | undefined): void {
  offered = (turn ? turn === 'press' : isPressLast) ? element : undefined;
}

export function goOnByKey(): void {
  isPressLast = false;
  offered = undefined;
}

/** What the user has meant last: by a press, Enter or Escape. */
let meant: Element | undefined;
/** In the middle of a text: the last key has written here. */
let written: Element | undefined;
/** The message field in which the user writes one message after the other. */
let message: Element | null = null;
/** The text was begun in a field that has gone by itself. */
let isCarriedOver = false;
/** An Enter at another place than this one is none, for as long as no other key has been pressed. */
let entered: { place: Element; until: number; escapeUntil?: number } | undefined;
let actCount = 0;
let actedAt = 0;
/** What happens now is the answer to a press or a key. */
let isActing = false;

function act(): void {
  actCount++;
  actedAt = performance.now();
  isActing = true;
  setTimeout(() => {
    isActing = false;
  });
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
  act: number;
}

export function currentWish(): Wish | undefined {
  const turn = usersTurn();
  return turn && { turn, act: actCount };
}

export const awaitedTurn = (wish: Wish | undefined) => (wish?.act === actCount ? wish.turn : undefined);

/** The user is in the middle of a text whose field has gone by itself. */
export const isCutShort = () => written !== undefined && !canTakeKeys(written);

/** The same between two messages, and for as long as the user types on and sees nothing of it. */
export const isMessageLost = () => message !== null && !canTakeKeys(message);

/** The last thing that the user did was to write here, or to go here. */
export const isInUse = (field: Element) => written === field || field.contains(meant ?? null);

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
let textsEscape: Event | undefined;
export const isEscapeOfText = (event: Event) => event === textsEscape;

/** The next keys begin something new. */
export function stopWriting(): void {
  written = undefined;
  isCarriedOver = false;
}

export function mean(place: Element | undefined): void {
  act();
  stopWriting();
  meant = place;
  entered = undefined;
  // An Enter that is pressed nowhere begins nothing new.
  if (!place || canTakeKeys(place)) message = null;
}

/**
 * What had the keyboard has gone. If by itself, an Enter or Escape that was meant for it must not act elsewhere. It may be
 * the answer to what has been pressed there within the last `answerMs`.
 */
export function noteLoss(place: Element, answerMs = Number.POSITIVE_INFINITY): void {
  const isUsed = meant && (place.contains(meant) || meant.contains(place));
  if (isActing || (isUsed && performance.now() - actedAt < answerMs)) return;
  entered = { place, until: Number.POSITIVE_INFINITY };
  ignoreEscape();
}

/** What an Escape would have put away, or what lay over the chat, has gone. If by itself, the next one was meant for it. */
export function ignoreEscape(): void {
  if (isActing) return;
  entered = { place: document.documentElement, until: 0, ...entered, escapeUntil: performance.now() + NOTICE_MS };
}

/** Whether this Enter was not meant for what would hear it now. */
export function isStrayEnter(event: KeyboardEvent, place: Element, isUnread: boolean): boolean {
  const isSecondHalf = entered !== undefined && entered.place !== place && event.timeStamp < entered.until;
  // Whoever has written or pressed something in a dialog has read it.
  const isTooSoon = isSecondHalf || (isUnread && written !== document.activeElement && meant !== place);
  const isStray = event.repeat || isCutShort() || isCarriedOver || isTooSoon;
  mean(place);
  message ??= messageFieldAround(place);
  // The second half of a stray one is as stray.
  entered = { place: isStray ? document.documentElement : place, until: event.timeStamp + DOUBLE_PRESS_MS };
  return isStray;
}

/** Whether this Escape was meant for what has just gone by itself. The next one is not. */
export function isStrayEscape(event: KeyboardEvent): boolean {
  if (written === document.activeElement) textsEscape = event;
  const isStray = event.timeStamp < (entered?.escapeUntil ?? 0);
  if (isStray) entered = undefined;
  return isStray;
}

/** What stands in the field now has come by itself, while the user may still wait for the answer to the last Enter. */
export function ignoreEnter(): void {
  entered = { place: document.documentElement, until: performance.now() + IMPATIENCE_MS };
}

/** In the page, arrows may still be meant for a menu that has gone by itself, and so is the Enter behind them. */
export function noteKey(isArrowInPage: boolean): void {
  act();
  if (!isArrowInPage || entered?.until !== Number.POSITIVE_INFINITY) entered = undefined;
}

/** Nobody leaves the field that they are writing in by a press there. */
export function notePress(place: Element): void {
  isPressLast = true;
  if (written?.contains(place)) act();
  else mean(place);
}

export function noteText(event: Event): void {
  // Files, ticks and choices are no text.
  if (!(event instanceof InputEvent) || !isField(event.target as Element)) return;
  isCarriedOver ||= isCutShort() && event.target === messageField();
  entered = undefined;
  written = event.target as Element;
  message = messageFieldAround(written);
}
