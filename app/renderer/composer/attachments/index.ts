export { AttachmentListView } from './AttachmentListView';
export { DragAndDropManager } from './DragAndDropManager';
export { PendingAttachments } from './PendingAttachments';
