import { isInField, usersTurn } from './hands';
import { areKeysHeld } from './holdKeysFor';
import { messageField } from './messageField';
import { openTrap } from './trapFocus';

/** Nobody has just asked for the dialog that opens now. */
export const isUnasked = () => !usersTurn() && !areKeysHeld();

/** Nor may one that they have asked for earlier take the keyboard from whoever has gone on to write in the page. */
export const opensByItself = () => isUnasked() && isWriting() && !openTrap();

/** A search box may have got the focus only because nobody had it. */
const isWriting = () => document.activeElement === messageField() || isInField();
