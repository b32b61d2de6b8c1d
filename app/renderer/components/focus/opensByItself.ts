import { usersTurn } from './hands';
import { areKeysHeld } from './holdKeysFor';
import { messageField } from './messageField';

/** Nobody has just asked for the dialog that opens now, or whoever did has gone on to write in the chat. */
export function opensByItself(): boolean {
  return !usersTurn() && !areKeysHeld() && document.activeElement === messageField();
}
