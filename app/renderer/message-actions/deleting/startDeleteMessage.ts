/*
 * Starts the deletion of a message with the confirmation question. While the offline status shows,
 * only a failed message gets that far; for others a notice to try later takes its place and
 * nothing is deleted.
 */
import { offlineManager } from '../../connection/offline';
import { tell } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';
import type { MessageModel } from '../../records/messages';
import { openDeleteConfirmationModal } from './openDeleteConfirmationModal';

/** Without a network only a message that never left can be deleted. */
export function startDeleteMessage(message: MessageModel): void {
  if (!offlineManager.showStatus || message.get('isFailed')) {
    openDeleteConfirmationModal(message);
    return;
  }
  const [title, text, cancelBtn] = ['API-error', 'try-later', 'ok'].map((key) => localizationManager.get(key));
  void tell({ title, message: text, cancelBtn });
}
