import { isField } from './fields';
import { isTextField, writeAtCaret } from './giveKeyboard';
import { usersTurn } from './hands';
import { messageField } from './messageField';
import { partInReach } from './partInReach';
import { trapFocus } from './trapFocus';

let heldCount = 0;

/** The user has asked for something and waits for it: a question that comes now is no surprise. */
export const areKeysHeld = () => heldCount > 0;

const LOOK = 'position: fixed; top: 40%; left: 50%; width: 1px; opacity: 0; pointer-events: none';

/**
 * The user has asked for a dialog, and types on while its code is still being loaded. A field out of sight takes these
 * keys, with all that the engine knows about writing, and hands them to the one that the dialog gives the focus to.
 * Enter counts only behind a text: nobody has read yet what it would press. What no dialog takes goes on in the message.
 */
export function holdKeysFor<Result>(opening: Promise<Result>): Promise<Result> {
  if (!usersTurn()) return opening;
  const box = document.body.appendChild(document.createElement('div'));
  const held = box.appendChild(document.createElement('input'));
  box.style.cssText = LOOK;
  held.dataset.autofocus = '';
  const release = trapFocus(box, { isInSight: false });
  let closingKey: KeyboardEvent | undefined;
  let textBeforeKey = '';
  heldCount++;

  const listening = new AbortController();

  function end(rest = [textBeforeKey, held.value]): void {
    if (listening.signal.aborted) return;
    heldCount--;
    listening.abort();
    release();
    box.remove();
    const [message, text] = [messageField(), rest.filter(Boolean).join(' ')];
    if (text && message) writeAtCaret(message, text);
  }
  function handOver(next: Element): void {
    const isHeard = closingKey?.key === 'Escape' || (isTextField(next) && textBeforeKey !== '');
    if (isTextField(next)) {
      const text = isHeard ? textBeforeKey : held.value;
      if (text) writeAtCaret(next, text);
      end(isHeard ? [held.value] : []);
    } else end();
    if (closingKey && isHeard) next.dispatchEvent(new KeyboardEvent('keydown', closingKey));
  }

  box.addEventListener('keydown', (event) => {
    if (event.isComposing || !['Enter', 'Escape'].includes(event.key)) return;
    event.preventDefault();
    event.stopPropagation();
    if (closingKey) return;
    closingKey = event;
    textBeforeKey = held.value;
    held.value = '';
  });
  function follow({ target: next }: FocusEvent): void {
    if (!(next instanceof Element) || box.contains(next)) return;
    // The keyboard comes back from a press there by itself.
    if (partInReach()?.contains(next) && !isField(next)) return;
    // Whoever moves the focus has not finished yet.
    queueMicrotask(() => (next.closest('[aria-modal]') ? handOver(next) : end()));
  }
  document.addEventListener('focusin', follow, listening);
  // A turn later, because a dialog takes the focus once it stands in the page.
  return opening.finally(() => void setTimeout(() => end()));
}
