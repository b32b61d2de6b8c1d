import { giveBack } from './giveBack';
import { noteCaret } from './giveKeyboard';
import { noteEnd } from './hands';
import { partInReach } from './partInReach';
import { keyboardHolder, pressedIn } from './press';
import { hasStoodIn, whatIsLeftOf } from './surroundings';
import { isSameTabStop, tabStops } from './tabStops';
import { whenShown } from './whenShown';

interface Trap {
  container: HTMLElement;
  opener: Element | null;
  isInSight: boolean;
}

/** In the order of opening; the last one that is on screen holds the Tab key. */
const traps: Trap[] = [];

/** The dialog or menu in front, if one is open. The keyboard is its own until it closes. */
export const openTrap = () => traps.findLast((trap) => trap.container.checkVisibility())?.container;

/** The user has opened something, and what others bring late must not cover it. */
export const isAnyTrapInSight = () =>
  traps.some(({ container, isInSight }) => isInSight && container.checkVisibility());

/** From a dialog, Tab also leads to what stays in reach beside it, and from there back. A menu closes instead. */
function areasOf(container: HTMLElement): HTMLElement[] {
  const part = partInReach();
  return part && container.closest('[aria-modal]') ? [container, part] : [container];
}

function keepTabInside(event: KeyboardEvent): void {
  if (event.key !== 'Tab' || event.defaultPrevented) return;
  const container = openTrap();
  if (!container) return;

  const focused = document.activeElement;
  const areas = areasOf(container);
  const current = areas.findIndex((area) => area.contains(focused));
  const stopsIn = (area?: HTMLElement) => (area ? (event.shiftKey ? tabStops(area).reverse() : tabStops(area)) : []);
  const ahead = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const pressed = focused === container ? pressedIn(container) : undefined;
  const start = pressed ?? focused;
  const next =
    start &&
    stopsIn(areas[current]).find((stop) => !isSameTabStop(stop, start) && start.compareDocumentPosition(stop) & ahead);
  if (next && !pressed) return;

  event.preventDefault();
  (next ?? stopsIn(areas[(current + 1) % areas.length])[0] ?? container).focus();
}

const PAGE = 'html, body, #page *';

/**
 * Enter and Escape belong to the topmost dialog, wherever the focus is: pressed in the page or in a dialog beneath, they
 * count as pressed in the top one, and the field there does not hear them. Only what stays in reach has an Enter of its own.
 */
function passKeyToHolder(event: KeyboardEvent): void {
  const [container, target] = [openTrap(), event.target as Element];
  if (!container || container.contains(target) || !['Enter', 'Escape'].includes(event.key)) return;
  if (event.key === 'Enter' && partInReach()?.contains(target)) return;
  if (!target.matches(PAGE) && !traps.some((trap) => trap.container.contains(target))) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  enter(container);
  container.dispatchEvent(new KeyboardEvent('keydown', event));
}

function enter(container: HTMLElement): void {
  if (!container.hasAttribute('tabindex')) container.tabIndex = -1;
  // One that shows only when another has opened over it waits for its turn.
  if (openTrap() !== container || container.contains(document.activeElement)) return;
  const first = container.querySelector<HTMLElement>('[autofocus], [data-autofocus]');
  first?.focus();
  if (first instanceof HTMLInputElement) goBehindText(first);
  if (!container.contains(document.activeElement)) container.focus({ preventScroll: true });
}

/** Where one would go on writing. The engine puts the caret before a text that the markup brought. */
function goBehindText(field: HTMLInputElement): void {
  // A tick box has no caret.
  if (field.selectionEnd === 0) field.setSelectionRange(field.value.length, field.value.length);
}

function giveFocusBack({ container, opener, isInSight }: Trap): void {
  // A dialog that opened another one and closes first hands its own opener on.
  for (const trap of traps) {
    if (hasStoodIn(trap.opener, container)) trap.opener = opener;
  }
  const focused = document.activeElement;
  if (focused !== document.body && !container.contains(focused)) return;
  if (isInSight) noteEnd(container);
  const dialog = openTrap();
  if (dialog && !dialog.contains(whatIsLeftOf(opener) ?? null)) enter(dialog);
  else giveBack(opener);
  // A dialog that is still sliding out must hear no more keys.
  if (focused instanceof HTMLElement && container.contains(document.activeElement)) focused.blur();
}

/**
 * Moves the focus into a dialog or menu as soon as it shows and keeps Tab inside.
 * The returned function ends that and gives the focus back to where it was.
 */
export function trapFocus(container: HTMLElement | null, { isInSight = true } = {}): () => void {
  if (!container) return () => {};
  const opener = keyboardHolder();
  noteCaret(opener);
  const trap: Trap = { container, opener, isInSight };
  traps.push(trap);
  document.addEventListener('keydown', keepTabInside);
  document.addEventListener('keydown', passKeyToHolder, { capture: true });
  const stopWaiting = whenShown(container, () => enter(container));

  return () => {
    if (!traps.includes(trap)) return;
    stopWaiting();
    traps.splice(traps.indexOf(trap), 1);
    if (traps.length === 0) {
      document.removeEventListener('keydown', keepTabInside);
      document.removeEventListener('keydown', passKeyToHolder, { capture: true });
    }
    giveFocusBack(trap);
  };
}
