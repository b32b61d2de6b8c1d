/*
 * Shows an alert when a socket error names the pin command. The hook registers one module-level
 * handler with a store of its own, and the handler itself sorts out which errors matter.
 */
import {
  createGlobalHandlerStoreModule,
  SOCKET_ERROR_COMMAND,
  SOCKET_ERRORS,
  useGlobalSocketHandler,
} from '../../connection/socket';
import { tell } from '../../core/alerts';
import { createI18nModule } from '../../core/i18n';

const pinErrorTexts = createI18nModule({
  'pin-message-error-title': { ru: 'Непредвиденная ошибка', en: 'Unexpected error' },
  'pin-message-error-description': {
    ru: 'При закреплении сообщения произошла ошибка. Попробуйте повторить позже',
    en: 'An error occurred while pinning the message. Please try again later',
  },
});

export const SocketErrorGlobalHandlerStore = createGlobalHandlerStoreModule('SocketErrorGlobalHandlerStore');

function handleSocketError(error?: { command?: string }): void {
  // An error without a command, or no error at all, ends here as well.
  if (error?.command !== SOCKET_ERRORS.PIN_MESSAGE) return;
  const { t } = pinErrorTexts();
  void tell({ title: t('pin-message-error-title'), message: t('pin-message-error-description') });
}

/** Tells the user when the server refuses to pin a message. */
export function useSocketErrorSocketEvents() {
  // `Symbol.for` gives the same symbol for the same name, so repeated calls of the hook register
  // under one id.
  return useGlobalSocketHandler({
    store: SocketErrorGlobalHandlerStore,
    event: SOCKET_ERROR_COMMAND,
    handler: handleSocketError,
    id: Symbol.for(handleSocketError.name),
  });
}
