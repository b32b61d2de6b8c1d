export { AttachmentListView } from './AttachmentListView';
export { DragAndDropManager } from './DragAndDropManager';
export { keptAttachments } from './keptAttachments';
export { PendingAttachments } from './PendingAttachments';
export { examineAgain, isBeingExamined, lacksContent, pickFile, untilExamined } from './pickedFiles';
