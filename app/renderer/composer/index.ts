export { DragAndDropManager } from './attachments';
export { DialogKeyboardView } from './DialogKeyboardView';
export { KEYBOARD_TYPES } from './modes/keyboardTypes';
