import { CLIENT_ERROR } from '../../connection/rest';
import { tell } from '../../core/alerts';
import { safeHref } from '../../core/helpers';
import { DocumentService } from '../../records/documents';

/** Opens the document's folder in the cloud storage, in a window of its own. */
export function openDocumentInOmbra(documentId: string | number): void {
  const showError = () => tell('document-open-error', 'document-no-access');
  DocumentService.getDocumentLocationUrl(
    documentId,
    (location) => {
      const address = safeHref(location?.url ?? '');
      if (address) window.open(address, '_blank', 'noopener');
      else showError();
    },
    ({ status }) => {
      if (status !== CLIENT_ERROR.UNAUTHORIZED) showError();
    },
  );
}
