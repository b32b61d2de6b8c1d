import { offlineManager } from '../../connection/offline';
import { APP_EVENTS, channel } from '../../core/bus';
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
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, { title, message: text, cancelBtn });
}
