import type { ConferenceMemberModel, ConferenceModel } from '../../call-engine';
import { addToast, TOAST_TYPES, updateToast } from '../../components/kit/toasts';
import { loginUserManager } from '../../connection/session';
import { createLogFile, downloadFile, getDiagnosticReport } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';

const FILE_NAME = 'mediaDiagnosticReport.json';
/** Between the two looks, so that whoever reads the report sees what moves and what stands still. */
const PAUSE_MS = 3000;

interface ProblemReport {
  member: ConferenceMemberModel;
  conference: ConferenceModel;
  /** What the user says is wrong. */
  actionBtn: string;
  /** The member's picture, where the report was asked for. */
  video: Element | null | undefined;
}

/** Looks at the elements that play the member twice, and gives the user a file with both. */
export async function saveProblemReport({ member, conference, actionBtn, video }: ProblemReport): Promise<void> {
  const children = localizationManager.get('problem-being-diagnosed');
  const toast = addToast({ children, type: TOAST_TYPES.INFO, isLoading: true, isAutoCloseable: false });
  const finish = (textKey: string, type: TOAST_TYPES) =>
    updateToast(toast, { children: localizationManager.get(textKey), type, isLoading: false, isAutoCloseable: true });
  const lookAt = () => ({
    audio: getDiagnosticReport(document.getElementById(`${member.id}-audio`)),
    video: getDiagnosticReport(video),
  });

  member.set({ isProblemBeginDiagnosed: true });
  try {
    const parties = describeParties(member, conference);
    const first = lookAt();
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    const second = lookAt();
    save({
      ...parties,
      actionBtn,
      audioReport1: first.audio,
      videoReport1: first.video,
      audioReport2: second.audio,
      videoReport2: second.video,
    });
    finish('problem-success-diagnostics', TOAST_TYPES.SUCCESS);
  } catch (error) {
    log.error("Can't make the diagnostic report", error);
    finish('problem-failed-diagnostics', TOAST_TYPES.ERROR);
  } finally {
    member.set({ isProblemBeginDiagnosed: false });
  }
}

function describeParties(member: ConferenceMemberModel, conference: ConferenceModel) {
  return {
    conferenceId: conference.id,
    veskoConferenceId: conference.get('veskoConfId'),
    initiator: { userId: loginUserManager.getUserId(), veskoUserId: conference.get('myVeskoUserId') },
    userFor: { userId: member.get('userId'), veskoUserId: member.id },
  };
}

/** The host reads the file within the click. */
function save(report: object): void {
  const address = URL.createObjectURL(createLogFile(report));
  downloadFile(address, FILE_NAME);
  URL.revokeObjectURL(address);
}
