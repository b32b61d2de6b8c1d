import { isField } from './fields';
import { usersTurn } from './hands';
import { areKeysHeld } from './holdKeysFor';
import { openTrap } from './trapFocus';

/** Nobody has just asked for the dialog that opens now, or whoever did has gone on to write in the page. */
export function opensByItself(): boolean {
  return !usersTurn() && !areKeysHeld() && isField(document.activeElement) && !openTrap();
}
