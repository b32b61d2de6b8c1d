export { DragAndDropManager } from './attachments';
export { DialogKeyboardView } from './DialogKeyboardView';
export { roomDrafts } from './drafts/roomDrafts';
export { KEYBOARD_TYPES } from './modes/keyboardTypes';
