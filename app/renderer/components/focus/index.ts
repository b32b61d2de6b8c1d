export { installCaretHelpers } from './caretHelpers';
export { enterFieldAt } from './enterFieldAt';
export { isField, isFocusLost, isLetterKey } from './fields';
export { giveBack } from './giveBack';
export { writeAtCaret } from './giveKeyboard';
export {
  currentWish,
  ignoreEnter,
  ignoreEscape,
  isEscapeOfText,
  isInField,
  isInMessage,
  usersTurn,
  type Wish,
} from './hands';
export { holdKeysFor } from './holdKeysFor';
export { isLostToDialog } from './isLostToDialog';
export { keepFocus } from './keepFocus';
export { keepKeyboard } from './keepKeyboard';
export { leaveAtom } from './leaveAtom';
export { leaveField } from './leaveField';
export { leaveChat, messageField } from './messageField';
export { moveFocusByKey } from './moveFocusByKey';
export { isUnasked, opensByItself } from './opensByItself';
export { partInReach, setPartInReach } from './partInReach';
export { keyboardHolder } from './press';
export { tabStops } from './tabStops';
export { takeFocus } from './takeFocus';
export { isAnyTrapInSight, openTrap, trapFocus } from './trapFocus';
export { whenShown } from './whenShown';
export { writeOn } from './writeOn';
