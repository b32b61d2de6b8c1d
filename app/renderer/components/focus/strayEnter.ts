import { canTakeKeys } from './isFocusLost';

interface Stay {
  place: Element;
  endedAt: number;
}

/** Within it nobody has seen yet that the keyboard has moved, and a key pressed twice has been one press. */
const GLANCE_MS = 500;
/** Who has not written for so long has looked up, and means what is there. */
const PAUSE_MS = 2000;

let holder: Element | undefined;
/** What has lost the keyboard last. */
let left: Stay | undefined;
/** Where Enter was pressed last. */
let entered: Stay | undefined;
/** The field that the user is writing in. It may have gone meanwhile, and the rest of the text be written elsewhere. */
let writtenIn: Element | undefined;
/** When the last letter was written, or the keyboard moved since. */
let busyAt = 0;
let strayEnter: Event | undefined;
/** The user has just left a place by a key or a click. */
let isGoingOn = false;

const isGone = (place: Element | undefined) => place !== undefined && !canTakeKeys(place);

/** No letter closes the field that it is written in: that has gone by itself, under the user's hands. */
const isWritingOn = ({ timeStamp }: Event) => isGone(writtenIn) && timeStamp - busyAt < PAUSE_MS;

/** The user means the place that has the keyboard now. */
function meanPlace(): void {
  left = entered = writtenIn = undefined;
  isGoingOn = false;
}

const arrive = () => isGoingOn && meanPlace();

/** Whoever leaves a place means the next one, once the keyboard is there: a turn later, or with the next key on a busy page. */
function goOn(): void {
  isGoingOn = true;
  setTimeout(arrive);
}

/** The user has gone on by no key and no click in the page: the next keys are for whatever gets the keyboard then. */
export function forgetHands(): void {
  meanPlace();
  holder = undefined;
}

function judgeEnter(event: KeyboardEvent): void {
  const place = event.target as Element;
  const isSoonAfter = (stay?: Stay) =>
    stay !== undefined && stay.place !== place && event.timeStamp - stay.endedAt < GLANCE_MS;
  const endsText = isWritingOn(event);
  const isStray = event.repeat || endsText || isSoonAfter(entered) || (isSoonAfter(left) && isGone(left?.place));
  if (isStray) strayEnter = event;
  else entered = { place, endedAt: event.timeStamp };
  if (endsText && writtenIn) left = { place: writtenIn, endedAt: event.timeStamp };
  writtenIn = undefined;
}

function followText(event: Event): void {
  // Files, ticks and choices are no text.
  if (!(event instanceof InputEvent)) return;
  const isSameText = isWritingOn(event);
  busyAt = event.timeStamp;
  if (isSameText) return;
  meanPlace();
  writtenIn = event.target as Element;
}

function followFocus({ target, timeStamp }: Event): void {
  if (holder && holder !== target) left = { place: holder, endedAt: timeStamp };
  holder = target as Element;
  busyAt = timeStamp;
}

/**
 * Whether this Enter was not meant for the field that hears it: it is still held, or the second half of a double press, or
 * it ends a text or answers a question that has just gone by itself.
 */
export const isStrayEnter = (event: Event) => event === strayEnter;

/** Follows the user's hands while the keyboard changes its place under them. Returns the way to stop. */
export function followHands(): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  addEventListener('focusin', followFocus, options);
  addEventListener('input', followText, options);
  addEventListener(
    'keydown',
    (event) => {
      arrive();
      if (event.key === 'Enter' && !event.isComposing) judgeEnter(event);
      else if (event.key === 'Escape' || event.key === 'Tab') goOn();
    },
    options,
  );
  function followClick({ detail, target }: MouseEvent): void {
    // One that a key has made.
    if (detail === 0) return;
    // Nobody leaves the field that they are writing in by a click there.
    if (holder === writtenIn && writtenIn?.contains(target as Element)) left = entered = undefined;
    else goOn();
  }
  for (const type of ['mousedown', 'click'] as const) addEventListener(type, followClick, options);
  // It may open another chat, which takes a moment.
  addEventListener('drop', () => setTimeout(forgetHands), options);
  return () => {
    listening.abort();
    forgetHands();
    strayEnter = undefined;
  };
}
