export { DragAndDropManager, keptAttachments } from './attachments';
export { DialogKeyboardView } from './DialogKeyboardView';
export { roomDrafts } from './drafts/roomDrafts';
export { KEYBOARD_TYPES } from './modes/keyboardTypes';
export { mayLeaveUnsent, warnOfReset } from './sending/mayLeaveUnsent';
