/** Where the keyboard is, seen by code that wants it for an element. */
export interface KeyboardFacts {
  /** A click or a key of the user is being answered right now. */
  isUsersTurn: boolean;
  /** No element that the user can see has it. */
  isLost: boolean;
  /** The user has asked for what comes only now, and waits for it. Whoever writes in another field has gone on. */
  isAwaited: boolean;
  /** A dialog or menu is open, and the element lies outside it. */
  isBehindDialog: boolean;
}

/** The keyboard stays where the user has put it, whatever comes late: an answer, a preview, a deletion, a page of rows. */
export function mayTakeFocus({ isUsersTurn, isLost, isAwaited, isBehindDialog }: KeyboardFacts): boolean {
  return isUsersTurn || ((isLost || isAwaited) && !isBehindDialog);
}
