/*
 * Opens the one creation dialog in three modes: for a new document, for a file picked from the
 * device and for a file already in a chat. Each entry point only gathers its options; the dialog
 * view is loaded on demand, put into a confirmation modal and left to do the work itself. The
 * modal's submit and cancel are passed on to the view.
 */
import { holdKeysFor } from '../../components/focus';
import { ask } from '../../core/alerts';
import {
  CONFIRMATION_MODAL_MAX_WIDTH,
  CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT,
  CREATE_DOCUMENT_STATE,
} from '../../core/consts';
import type { DocumentKind } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { type ChatModel, untilChatGoes } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import type { DocumentCreationOptions } from '../creation/DocumentCreationView';

const { CREATE, UPLOAD, CONVERT } = CREATE_DOCUMENT_STATE;
const { CREATE_NERLO_DOCUMENT, UPLOAD_NERLO_DOCUMENT1 } = CONFIRMATION_MODAL_MAX_WIDTH;

const DIALOGS = {
  [CREATE]: { submitKey: 'create', maxWidth: CREATE_NERLO_DOCUMENT },
  [UPLOAD]: { submitKey: 'load', maxWidth: UPLOAD_NERLO_DOCUMENT1 },
  [CONVERT]: { submitKey: 'convert', maxWidth: CREATE_NERLO_DOCUMENT },
};

/**
 * `ask` is not awaited, so the promise ends once the dialog has been asked for, not when the user
 * has finished with it. `target` is spread after `options` and therefore decides the chat.
 */
async function loadDialog(state: keyof typeof DIALOGS, chat: ChatModel, options: Partial<DocumentCreationOptions>) {
  const { DocumentCreationView } = await import('../creation/DocumentCreationView');
  const target = { chatName: chat.getChatInfo().title ?? '', chatId: chat.get('roomID') ?? '' };
  const dialog = new DocumentCreationView({ ...options, ...target, state });
  const { submitKey, maxWidth } = DIALOGS[state];
  void ask({
    title: '',
    answers: [{ title: localizationManager.get(submitKey) }],
    // The dialog stays, and says what comes of it.
    beforeSubmit() {
      dialog.handleSubmit();
      return false;
    },
    subview: { template: dialog, alignContent: CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT.LEFT },
    beforeCancel: () => dialog.abortCreating(),
    maxWidth,
    until: [untilChatGoes(target.chatId)],
  });
}

const openDialog = (...dialog: Parameters<typeof loadDialog>) => holdKeysFor(loadDialog(...dialog));

export function createDocument(type: DocumentKind, chat: ChatModel, conferenceId?: string): Promise<void> {
  return openDialog(CREATE, chat, { type, conferenceId });
}

export function uploadDocumentFromDevice(chat: ChatModel, conferenceId?: string): void {
  const picker = Object.assign(document.createElement('input'), { type: 'file', hidden: true });
  // Either outcome of the picker takes the hidden input out of the page again; a cancelled one
  // opens no dialog.
  picker.oncancel = () => picker.remove();
  picker.onchange = () => {
    const file = picker.files?.[0];
    picker.remove();
    if (file) void openDialog(UPLOAD, chat, { file, conferenceId });
  };
  document.body.append(picker);
  picker.click();
}

/** The document goes to the chat as a reply to the file's message. */
export function convertToDocument(message: MessageModel, chat: ChatModel): Promise<void> {
  const { originalName = '', name = '', mimeType = '' } = message.get('file')?.file ?? {};
  // A plain object and not a `File`: by that difference the dialog converts it instead of
  // uploading it. `path` carries the stored name, `name` the one the user knows.
  const file = { name: originalName, path: name, type: mimeType };
  return openDialog(CONVERT, chat, { file, replyMessageModel: message });
}
