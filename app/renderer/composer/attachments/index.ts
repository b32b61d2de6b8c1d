export { AttachmentListView } from './AttachmentListView';
export { DragAndDropManager } from './DragAndDropManager';
export { endAttachment, PendingAttachments } from './PendingAttachments';
