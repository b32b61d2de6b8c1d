import { ask, type Ending, untilEvent } from '../../core/alerts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { isLocalCopy, type MessageModel } from '../../records/messages';
import { untilMessageCloses } from '../closeWithMessage';
import type { MediaChat } from '../MediaChat';

/** All uploads rest while the user decides. However the question ends, those that were not stopped go on. */
export async function askToCancelUpload(message: MessageModel, chat: MediaChat | undefined): Promise<void> {
  eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_PAUSE);
  const mayStop = await ask({
    title: localizationManager.get('chat-modal-upload-cancel-sending-title'),
    subtitle: message.get('file')?.file?.originalName,
    message: localizationManager.get('chat-modal-upload-cancel-sending-message'),
    cancelBtn: localizationManager.get('continue'),
    answers: [{ title: localizationManager.get('stop'), isDanger: true }],
    until: [untilMessageCloses(chat, () => message.id), untilSent(message)],
  });
  if (mayStop) {
    const deletion = { messageID: message.id, roomID: message.get('roomID') };
    message.destroy();
    eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, deletion);
  }
  eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_RESUME);
}

/** The last bytes may have been under way already: then there is nothing left to stop. */
const untilSent =
  (message: MessageModel): Ending =>
  (close) =>
    untilEvent(message, 'change')(() => isLocalCopy(message.attributes) || close());
