export { installCaretHelpers } from './caretHelpers';
export { isFocusLost } from './isFocusLost';
export { keepFocus } from './keepFocus';
export { moveFocusByKey } from './moveFocusByKey';
export { tabStops } from './tabStops';
export { isFocusTrapped, trapFocus } from './trapFocus';
export { whenShown } from './whenShown';
