import { ask, untilTime } from '../../core/alerts';
import { conferenceRecordingTranslations } from '../recording/conferenceRecordingTranslations';
import { untilCallEnds } from './untilCallEnds';

const NOTICE_MS = 10_000;

/** Says that the call is recorded. Whoever does nothing for ten seconds stays, and has consented. */
export async function showRecordingNotice(leaveCall: () => void): Promise<void> {
  const { t } = conferenceRecordingTranslations();
  const answer = await ask({
    title: t('conference-record-popup-title'),
    message: t('conference-record-popup-message', { count: NOTICE_MS / 1000 }),
    answers: [{ title: t('agree') }],
    cancelBtn: t('leave-call'),
    isCancelDanger: true,
    until: [untilTime(NOTICE_MS), untilCallEnds],
  });
  if (answer === false) leaveCall();
}
