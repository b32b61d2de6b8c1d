/*
 * Asks the user to confirm, sends the cancellation and reports how it went. The local helper say
 * words the texts for a read-only or another chat, in the grammatical case that it is given. The
 * promise settles once the request is answered, without waiting for the closing message to be
 * dismissed.
 */
import { ask, tell } from '../../core/alerts';
import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { type AnyChat, untilChatGoes } from '../../records/chats';
import { RoomService } from '../../records/rooms';

/** Takes back the request to join a room. The server's event then takes the chat out of the list. */
export async function askToCancelRequest(chat: AnyChat): Promise<void> {
  const say = (key: string, form: number) => getFormattedStrWithChatTypeCase(chat.isReadOnlyChatWithout(), key, form);

  const start = say('request-cancel-modal-message-start', CASES.NOMINATIVE);
  const isSure = await ask({
    title: say('request-cancel-modal-title', CASES.ACCUSATIVE),
    message: `${start} "${chat.getChatInfo().title ?? ''}" ${localizationManager.get('request-cancel-modal-message-end')}`,
    cancelBtn: localizationManager.get('close'),
    answers: [{ title: localizationManager.get('cancel'), isDanger: true }],
    until: [untilChatGoes(chat.roomID)],
  });
  if (!isSure) return;
  // Both handlers go into one then, so the second hears only of a failed request, not of an error
  // thrown in the first.
  await RoomService.cancelGroupAccessRequest(chat.get('chatId') ?? '').then(
    () => {
      void tell({
        title: localizationManager.get('successfully'),
        message: say('request-cancel-modal-success-message', CASES.ACCUSATIVE),
        cancelBtn: localizationManager.get('close'),
      });
    },
    () => void tell('API-error', 'try-later'),
  );
}
