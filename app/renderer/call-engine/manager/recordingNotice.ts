import { ask, type Ending, untilTime } from '../../core/alerts';
import { attention } from '../../core/attention';
import { conferenceRecordingTranslations } from '../recording/conferenceRecordingTranslations';
import { untilCallEnds } from './untilCallEnds';

const NOTICE_MS = 10_000;
const LOOK_AGAIN_MS = 500;

/**
 * A call goes on while the user works in another window or a service. The time begins when they are back, of which nothing
 * tells when the focus returns into a shared document.
 */
const untilIgnored: Ending = (close) => {
  let stop: () => void;
  const begin = () => {
    stop = attention.seesDialogs ? untilTime(NOTICE_MS)(close) : untilTime(LOOK_AGAIN_MS)(begin);
  };
  begin();
  return () => stop();
};

/** Says that the call is recorded. Whoever sees it and does nothing for ten seconds stays, and has consented. */
export async function showRecordingNotice(leaveCall: () => void): Promise<void> {
  const { t } = conferenceRecordingTranslations();
  const answer = await ask({
    title: t('conference-record-popup-title'),
    message: t('conference-record-popup-message', { count: NOTICE_MS / 1000 }),
    answers: [{ title: t('agree') }],
    cancelBtn: t('leave-call'),
    isCancelDanger: true,
    until: [untilIgnored, untilCallEnds],
  });
  if (answer === false) leaveCall();
}
