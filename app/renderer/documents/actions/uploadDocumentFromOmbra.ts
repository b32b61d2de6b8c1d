import type { ConfirmModalOptions } from '../../components/popup';
import { APP_EVENTS, channel } from '../../core/bus';
import { CONFIRMATION_MODAL_MAX_WIDTH, CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

/** Lists the user's documents. Nothing can be chosen there, so no menu offers it. */
export async function uploadDocumentFromOmbra(): Promise<void> {
  const { NerloDocumentManagerView } = await import('../picker/NerloDocumentManagerView');
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, {
    title: localizationManager.get('downloading-from-ombra'),
    cancelBtn: localizationManager.get('cancel'),
    submits: [{ title: localizationManager.get('load') }],
    subview: { template: new NerloDocumentManagerView(), alignContent: CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT.LEFT },
    maxWidth: CONFIRMATION_MODAL_MAX_WIDTH.NERLO_FILE_MANAGER,
  } satisfies ConfirmModalOptions);
}
