export { installCaretHelpers } from './caretHelpers';
export { keepFocus } from './keepFocus';
export { moveFocusByKey } from './moveFocusByKey';
export { trapFocus } from './trapFocus';
export { whenShown } from './whenShown';
