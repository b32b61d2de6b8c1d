import { CLIENT_ERROR, type RequestFailure } from '../../connection/rest';
import { tell } from '../../core/alerts';
import { DocumentService } from '../../records/documents';
import type { MessageDocument } from '../../records/messages';
import { readLinkOf } from '../conditions';

export async function copyLinkToNerloDocument(record: MessageDocument): Promise<void> {
  try {
    const link = readLinkOf(record);
    const { url } = link ? await DocumentService.getDocumentUrl({ uid: link.id }) : {};
    if (!url) throw new Error('The document has no address for readers');
    // Not `copyToClipBoard`, which the engine refuses when the answer comes long after the click.
    await navigator.clipboard.writeText(url);
  } catch (failure) {
    if ((failure as RequestFailure).status === CLIENT_ERROR.UNAUTHORIZED) return;
    tell('document-copy-link-error', 'document-no-access');
  }
}
