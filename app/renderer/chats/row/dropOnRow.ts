import { DragAndDropManager } from '../../composer';

/** Hands a drop on a chat's row to the composer of that chat, which is open by now. */
export function attachDrop(event: DragEvent): void {
  const fileInfo = event.dataTransfer?.getData('fileInfo');
  if (fileInfo) void DragAndDropManager.handleDropMediaFile(fileInfo);
  else void DragAndDropManager.handleDrop(event);
}
