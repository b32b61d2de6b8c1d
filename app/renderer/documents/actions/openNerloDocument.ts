/*
 * Decides under which identity a document is opened and then asks the host process for a window. A
 * document can be reached by its own `id` or by the `uid` of its read link, and the choice depends
 * on the kind of user and on which of the two the record has. Where both ways are open to a
 * member, a dialog with a checkbox lets them choose.
 */
import { ExternalWindow } from '../../../shared/records';
import { RPC_CHANNEL } from '../../../shared/rpc';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { loginUserManager } from '../../connection/session';
import { ask, tell } from '../../core/alerts';
import { CONFIRMATION_MODAL_MAX_WIDTH, CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT, USER_TYPES } from '../../core/consts';
import { getRpcClient } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { DocumentService } from '../../records/documents';
import type { MessageDocument } from '../../records/messages';
import { readLinkOf } from '../conditions';

/**
 * Without an address nothing opens and nothing is told. A failure of the host call is only logged,
 * so callers need not wait for it or catch anything.
 */
function openWindow({ name }: MessageDocument, reference: { id?: number; uid?: string }): void {
  const url = DocumentService.getDocumentUrlForRedirect(reference);
  if (!url) return;
  getRpcClient(RPC_CHANNEL.DEFAULT)
    .then((host) =>
      host?.windowManagement.createDocumentWindow.query({
        token: ExternalWindow.Default,
        options: { url, title: name },
      }),
    )
    .catch((error: unknown) => log.error('Failed to open the window of a document', error));
}

/**
 * Closing the dialog without agreeing opens nothing. The checkbox model outlives the dialog, so
 * its state can be read after the answer.
 */
async function askHowToOpen(record: MessageDocument, uid: string): Promise<void> {
  const { id, name = '' } = record;
  const readOnly = new CheckboxInputModel({ value: 'only-read', viewValue: localizationManager.get('read-only') });
  const isSure = await ask({
    title: localizationManager.get('document-opening'),
    message: localizationManager.getFormatting('document-opening-confirm-message', name),
    answers: [{ title: localizationManager.get('open') }],
    subview: {
      template: new CheckboxComponent({ model: readOnly }),
      alignContent: CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT.LEFT,
      marginContent: '18px 0 0',
    },
    maxWidth: CONFIRMATION_MODAL_MAX_WIDTH.OPENING_NERLO_DOCUMENT,
  });
  // Ticked, the window gets the read link's `uid`; unticked, the document's own `id`.
  if (isSure) openWindow(record, readOnly.isChecked ? { uid } : { id });
}

/** A member opens a document as themselves, or by choice only to read; everybody else only through its read link. */
export function openNerloDocument(record: MessageDocument): void {
  const link = readLinkOf(record);
  const isMember = loginUserManager.getUserType() === USER_TYPES.DEFAULT;
  // The order matters: a member is asked only when there is a read link to choose, and without one
  // goes straight in by `id`.
  if (isMember && link) void askHowToOpen(record, link.id);
  else if (isMember && record.id) openWindow(record, { id: record.id });
  else if (link) openWindow(record, { uid: link.id });
  else tell('document-open-error', 'document-no-access');
}
