import type { ConfirmModalOptions } from '../../components/popup';
import { tell } from '../../core/alerts';
import { APP_EVENTS, channel } from '../../core/bus';
import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { RoomService } from '../../records/rooms';
import type { PanelChat } from '../PanelChat';

function confirm(options: ConfirmModalOptions): void {
  const cancelBtn = localizationManager.get('close');
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, { cancelBtn, ...options });
}

/** Takes back the request to join a room. The server's event then takes the chat out of the list. */
export function askToCancelRequest(chat: PanelChat): void {
  const say = (key: string, form: number) => getFormattedStrWithChatTypeCase(chat.isReadOnlyChatWithout(), key, form);

  const action = () =>
    RoomService.cancelGroupAccessRequest(chat.get('chatId') ?? '').then(
      () =>
        confirm({
          title: localizationManager.get('successfully'),
          message: say('request-cancel-modal-success-message', CASES.ACCUSATIVE),
        }),
      () => tell('API-error', 'try-later'),
    );

  const start = say('request-cancel-modal-message-start', CASES.NOMINATIVE);
  confirm({
    title: say('request-cancel-modal-title', CASES.ACCUSATIVE),
    message: `${start} "${chat.getChatInfo().title ?? ''}" ${localizationManager.get('request-cancel-modal-message-end')}`,
    submits: [{ title: localizationManager.get('cancel'), action, isDanger: true }],
  });
}
