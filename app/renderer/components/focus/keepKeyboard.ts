import { canTakeKeys, isField, isFocusLost, isLetterKey, isShortcut } from './fields';
import { giveBack } from './giveBack';
import { giveKeyboard, noteCaret } from './giveKeyboard';
import {
  goOnByKey,
  goTo,
  isInUse,
  isOffered,
  isStrayEnter,
  isStrayEscape,
  noteKey,
  noteLoss,
  notePress,
  noteText,
  offer,
} from './hands';
import { messageField } from './messageField';
import { beginTabAt, endPress, holdPress, messageFieldsBeforePress } from './press';
import { openTrap } from './trapFocus';

const BUTTON = 'button, input:not([type="range"]), label, summary, [role="button"], [role="tab"], [role="switch"]';
/** Keys go on with these: they have values, or belong to a row or a table. */
const CONTROL = 'input, label, li[tabindex], button[tabindex], [role="switch"], [role="tab"], [role="combobox"]';
const PRESSABLE = 'li, a, button, summary, [role="button"]';
/** Enter is for a form's button and a dialog's first one, and a list of values may open. */
const ACTING = 'button[type="button"]:not([data-autofocus], [role="combobox"])';
const LEADS_AWAY = '[data-leads-away] li:not([aria-current="true"])';
const EDITING_KEY = /^(.|Process|Dead|Enter|Backspace|Delete|Home|End|Arrow.*)$/u;
const ARROW = /^(Home|End|Arrow.*)$/;
/** These go on with a text, and don't leave it. */
const TEXT_KEY = /^(.|Process|Dead|Unidentified|Shift|AltGraph|CapsLock|Backspace|Delete|Home|End|Arrow.*)$/u;

const isPaste = ({ ctrlKey, metaKey, shiftKey, code, key }: KeyboardEvent) =>
  ((ctrlKey || metaKey) && code === 'KeyV') || (shiftKey && key === 'Insert');

/** What is typed outside any field is meant for the chat. Other keys may be for what they have led to. */
function belongsInMessage(event: KeyboardEvent): boolean {
  const focused = document.activeElement;
  if (isField(focused) || openTrap() || focused?.matches(LEADS_AWAY)) return false;
  if (isPaste(event)) return true;
  return isFocusLost() ? EDITING_KEY.test(event.key) && !isShortcut(event) : isLetterKey(event);
}

/** Nobody has read a question that has just come (`--unread`). Its next steps come without its own ground. */
function isUnread(dialog?: Element): boolean {
  const animations = dialog?.matches('[aria-modal]') ? dialog.getAnimations() : [];
  return animations.some(
    (each) => each instanceof CSSAnimation && each.animationName === 'ui-unread' && each.playState === 'running',
  );
}

function followKey(event: KeyboardEvent): void {
  if (event.isComposing) return;
  // Held, it would take away one thing after the other, and a question as soon as it has brought it.
  if (event.key === 'Escape' && event.repeat) {
    swallow(event);
    return;
  }
  // A key may be sooner than the timer behind a press.
  const [pressed, fields] = [document.activeElement, messageFieldsBeforePress()];
  leavePressed();
  // Not in a chat that the press has opened: nobody has read yet what stands there.
  const focused = document.activeElement;
  const isBackInMessage = focused !== pressed && fields.some((field) => field === focused);
  const dialog = openTrap();
  const field = isBackInMessage || belongsInMessage(event) ? messageField() : undefined;
  // A key that another part of the page passes on may come from the document.
  const target = event.target instanceof Element ? event.target : document.body;
  const place = dialog ?? field ?? target;
  const isUnchosen = isOffered(target) && target.matches(ACTING);
  const isPlainEnter = event.key === 'Enter' && !event.shiftKey && !isShortcut(event) && !target.matches('textarea');
  if (isPlainEnter) {
    // Pressed by the mouse, it keeps the keyboard for the arrows, not to be pressed once more.
    const isPressed = dialog && target.matches('button[tabindex]') && isInUse(target);
    const isStray = isStrayEnter(event, place, isUnread(dialog));
    if (isStray || isPressed || isUnchosen) {
      swallow(event);
      if (!dialog || isStray) return;
      // Then it is meant for the dialog's own first button.
      dialog.dispatchEvent(new KeyboardEvent('keydown', event));
      offer(target, 'press');
      return;
    }
  } else if ((event.key === ' ' && isUnchosen) || (event.key === 'Escape' && isStrayEscape(event) && !dialog)) {
    // A dialog beneath may have the Escape: it asks before anything is lost, and a chat does not.
    swallow(event);
    return;
  } else if (!TEXT_KEY.test(event.key) || isShortcut(event)) goTo(place);
  else noteKey(!dialog && ARROW.test(event.key));

  goOnByKey();
  if (!field) return;
  giveKeyboard(field);
  // The engine takes a letter to where the keyboard is by then, and an event stays on its way.
  if (event.key === ' ') event.stopImmediatePropagation();
  if (event.key !== 'Enter') return;
  swallow(event);
  field.dispatchEvent(new KeyboardEvent('keydown', event));
}

function swallow(event: KeyboardEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Who goes on writing after a press elsewhere. */
function writingPlace(): Element | undefined {
  const focused = document.activeElement;
  if (focused && isField(focused)) return focused;
  return openTrap() ? undefined : messageField();
}

function followPress(event: MouseEvent): void {
  const target = event.composedPath()[0] as Element;
  notePress(target);
  const place = writingPlace();
  // Where nobody writes, the arrows go on with what the mouse has begun.
  if (isField(target) || (!place && target.closest('button, input, label, [role]')?.matches(CONTROL))) return;
  noteCaret(document.activeElement);
  holdPress(event.composedPath());
  // Another field hears of its change only when it is left.
  const mayStay = !isField(document.activeElement) || place === messageField();
  if (mayStay && target.closest(BUTTON) && !target.closest('[draggable="true"], a[href], select'))
    event.preventDefault();
}

/** Enter and blank press only what keys have led to, and what is typed next goes on where it was. */
function leavePressed(): void {
  const press = endPress();
  const focused = document.activeElement;
  const isPressed = press?.path.some((part) => part === focused || (part as HTMLLabelElement).control === focused);
  const isUnmoved = focused === press?.holder;
  // Otherwise code has led elsewhere.
  if (!press || isField(focused) || !(isFocusLost() || isPressed || isUnmoved)) return;
  const { holder } = press;
  const isBack = holder instanceof HTMLElement && holder !== focused && canTakeKeys(holder);
  const dialog = openTrap();
  if (dialog) {
    beginTabAt(press);
    giveKeyboard(isBack && dialog.contains(holder) ? holder : dialog);
    return;
  }
  // What has been selected is still to be copied, and a caret elsewhere would end that.
  const hasSelected = getSelection()?.isCollapsed === false;
  // What keys had led to before is left by a press elsewhere, too.
  const keeper = isBack && !holder.matches(PRESSABLE) ? holder : undefined;
  const next = hasSelected ? undefined : (messageField() ?? keeper);
  if (next) giveKeyboard(next);
  else if (focused instanceof HTMLElement && (hasSelected || !isUnmoved || focused.matches(PRESSABLE))) focused.blur();
}

/** The engine tells just before it takes the element out of the page. */
function followLoss({ target }: FocusEvent): void {
  const element = target as Element;
  noteCaret(element);
  queueMicrotask(() => element.isConnected || noteLoss(element));
  setTimeout(() => element.isConnected || !isFocusLost() || openTrap() || giveBack(undefined));
}

/**
 * The keyboard stays in the message field of the chat in sight until the user goes into another field, or opens a menu or
 * a dialog. Answers the way to stop.
 */
export function keepKeyboard(): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  // Labels take the focus only after the click.
  const settle = () => void setTimeout(leavePressed);
  addEventListener('keydown', followKey, options);
  addEventListener('input', noteText, options);
  addEventListener('mousedown', followPress, options);
  addEventListener('mouseup', settle, options);
  addEventListener('click', (event) => event.detail > 0 && notePress(event.target as Element), options);
  addEventListener('dragend', settle, options);
  // From the desktop it comes without a press, and may open another chat.
  addEventListener('drop', (event) => notePress(event.target as Element), options);
  addEventListener('focusout', followLoss, options);
  return () => {
    listening.abort();
    goTo(undefined);
    endPress();
  };
}
