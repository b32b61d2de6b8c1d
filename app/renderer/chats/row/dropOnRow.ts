import { DragAndDropManager } from '../../composer';
import { hasFolder } from '../../core/helpers';

/** Hands a drop on a chat's row to the open chat's composer. A chat that the drop has just opened takes one file. */
export function attachDrop(event: DragEvent, wasOpen: boolean): void {
  const fileInfo = event.dataTransfer?.getData('fileInfo');
  const [first] = event.dataTransfer?.files ?? [];
  if (fileInfo) void DragAndDropManager.handleDropMediaFile(fileInfo);
  else if (wasOpen || !first || hasFolder(first)) void DragAndDropManager.handleDrop(event);
  else DragAndDropManager.handleFiles([first]);
}
