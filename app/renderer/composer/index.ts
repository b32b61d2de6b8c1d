export { DragAndDropManager } from './attachments';
export { DialogKeyboardView } from './DialogKeyboardView';
export { unattendedDrafts } from './drafts/unattendedDrafts';
export { KEYBOARD_TYPES } from './modes/keyboardTypes';
