import { ConfirmModalView } from '../../components/popup';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { isLocalCopy, type MessageModel } from '../../records/messages';
import { closeWithMessage } from '../closeWithMessage';
import type { MediaChat } from '../MediaChat';

/** All uploads rest while the user decides. However the question ends, those that were not stopped go on. */
export function askToCancelUpload(message: MessageModel, chat: MediaChat | undefined): void {
  const stop = () => {
    const deletion = { messageID: message.id, roomID: message.get('roomID') };
    message.destroy();
    eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, deletion);
  };

  eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_PAUSE);
  const question = new ConfirmModalView({
    title: localizationManager.get('chat-modal-upload-cancel-sending-title'),
    message: localizationManager.get('chat-modal-upload-cancel-sending-message'),
    cancelBtn: localizationManager.get('continue'),
    submits: [{ title: localizationManager.get('stop'), action: stop, isDanger: true }],
  });
  closeWithMessage(question, chat, () => message.id);
  question.on('remove', () => eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_RESUME));
  // The last bytes may have been under way already: then there is nothing left to stop.
  question.listenTo(message, 'change', () => {
    if (!isLocalCopy(message.attributes)) question.remove();
  });
  question.open();
}
