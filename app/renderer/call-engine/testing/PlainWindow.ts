import { appStateManager } from '../../core/app-state';
import type { ConferenceModel, ConferenceStateModel, ConferenceWindow } from '..';
import { ConferenceLayout, type Session, SessionListener, SessionOptions, VeskoSDK } from '../library';

/**
 * Joins the media session and feeds the conference's record as the program's window does, but shows nothing and sends
 * nothing. For tests of what a call consists of.
 */
export class PlainWindow implements ConferenceWindow {
  isRendered = false;
  readonly state: ConferenceStateModel;
  session?: Session;
  private abort?: () => void;

  constructor({ conferenceState }: { conferenceState: ConferenceStateModel }) {
    this.state = conferenceState;
  }

  async initConference({ model }: { model: ConferenceModel }): Promise<void> {
    const { veskoUrl, veskoApplicationId } = appStateManager.getVeskoConfig();
    const { veskoConfId, participantToken } = model.attributes;
    this.state.set({
      ...{ confId: model.id as string, started: Date.now(), layout: ConferenceLayout.SELECTOR, chatModel: null },
      ...{ speaker: true, microphone: false, camera: false, isScreenShared: false, screenSharingParticipants: [] },
      ...{ modal: true, fullScreen: false, openNewGroup: false, open: false, isMosaicVideo: true, isFullVideo: false },
      ...{ isToolsVisible: true, isUserNameVisibility: true, raisedHands: 0, isHandRaised: false, isRecording: false },
      ...{ maxVideoBitrate: 1_920_000, tempMicrophoneEnabled: false, docSharingId: null, sharedDisplaySurface: null },
      remoteControl: { status: 'NONE', isRunning: false, masterClientId: null, slaveClientId: null },
    });
    const address = `${veskoUrl}/${veskoApplicationId}/${veskoConfId}`;
    const joining = VeskoSDK.join(address, participantToken ?? '', new SessionOptions());
    this.session = await Promise.race([joining, this.removal()]).catch((error) => {
      joining.then(VeskoSDK.exit2, () => {});
      throw error;
    });

    const { conferenceParticipants: roster } = model;
    this.session.setListener(
      Object.assign(new SessionListener(), {
        onParticipantJoined(participant) {
          model.onParticipantJoined(participant);
          roster.onParticipantJoined(participant);
        },
        onParticipantExited(participant) {
          model.onParticipantDisconnected(participant);
          roster.onParticipantDisconnected(participant);
        },
        onParticipantMediaChanged(participant) {
          model.onParticipantMediaChanged(participant);
          roster.onParticipantMediaChanged(participant);
        },
        onParticipantSecondaryMediaChanged(participant) {
          model.onParticipantSecondaryMediaChanged(participant);
          roster.onParticipantMediaChanged(participant);
        },
      } satisfies Partial<SessionListener>),
    );
    const conference = this.session.getConference();
    for (const participant of conference?.getParticipants() ?? []) model.onParticipantJoined(participant);
    if (conference) model.onMeJoined(conference.getMe());
  }

  render(): this {
    this.isRendered = true;
    return this;
  }

  remove(): void {
    this.isRendered = false;
    this.abort?.();
    VeskoSDK.exit2(this.session);
    this.session = undefined;
  }

  private removal(): Promise<never> {
    return new Promise((_resolve, reject) => {
      this.abort = () => reject(new DOMException('The call is over', 'AbortError'));
    });
  }

  closeConference(): void {
    this.state.close();
  }

  onSmallScreen(): void {
    this.state.set({ modal: false, fullScreen: false });
  }

  isModalModeAvailable(): boolean {
    return true;
  }

  toggleNewGroup(openNewGroup: boolean): void {
    this.state.set({ openNewGroup });
  }
}
