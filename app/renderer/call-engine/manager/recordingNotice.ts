import { MODAL_TYPE, ModalsStore } from '../../components/kit/modals';
import { conferenceRecordingTranslations } from '../recording/conferenceRecordingTranslations';

const NOTICE_MS = 10_000;

/** Says that the call is recorded. Whoever does nothing for ten seconds stays, and has consented. Answers its timer. */
export function showRecordingNotice(leaveCall: () => void): ReturnType<typeof setTimeout> {
  const { t } = conferenceRecordingTranslations();
  const { openModal, closeModal } = ModalsStore.getState();
  const timer = setTimeout(() => closeModal(MODAL_TYPE.CONFIRMATION), NOTICE_MS);
  openModal(MODAL_TYPE.CONFIRMATION, {
    title: t('conference-record-popup-title'),
    description: t('conference-record-popup-message', { count: NOTICE_MS / 1000 }),
    confirmText: t('agree'),
    closeText: t('leave-call'),
    danger: 'close',
    onClose: () => clearTimeout(timer),
    onConfirm(isAgreed) {
      clearTimeout(timer);
      if (!isAgreed) leaveCall();
    },
  }).catch(() => {}); // Closed without an answer.
  return timer;
}
