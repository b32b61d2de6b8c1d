import { isInField, usersTurn } from './hands';
import { areKeysHeld } from './holdKeysFor';
import { messageField } from './messageField';
import { openTrap } from './trapFocus';

/** Nobody has just asked for the dialog that opens now, or whoever did has gone on to write in the page. */
export function opensByItself(): boolean {
  return !usersTurn() && !areKeysHeld() && isWriting() && !openTrap();
}

/** A search box may have got the focus only because nobody had it. */
const isWriting = () => document.activeElement === messageField() || isInField();
