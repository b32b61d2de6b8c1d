export { installCaretHelpers } from './caretHelpers';
export { enterFieldAt } from './enterFieldAt';
export { isFocusLost } from './isFocusLost';
export { keepFocus } from './keepFocus';
export { leaveAtom } from './leaveAtom';
export { moveFocusByKey } from './moveFocusByKey';
export { tabStops } from './tabStops';
export { isFocusTrapped, trapFocus } from './trapFocus';
export { whenShown } from './whenShown';
