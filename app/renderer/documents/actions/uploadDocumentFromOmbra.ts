import { ask } from '../../core/alerts';
import { CONFIRMATION_MODAL_MAX_WIDTH, CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

/** Lists the user's documents. Nothing can be chosen there, so no menu offers it. */
export async function uploadDocumentFromOmbra(): Promise<void> {
  const { NerloDocumentManagerView } = await import('../picker/NerloDocumentManagerView');
  void ask({
    title: localizationManager.get('downloading-from-ombra'),
    answers: [{ title: localizationManager.get('load') }],
    subview: { template: new NerloDocumentManagerView(), alignContent: CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT.LEFT },
    maxWidth: CONFIRMATION_MODAL_MAX_WIDTH.NERLO_FILE_MANAGER,
  });
}
