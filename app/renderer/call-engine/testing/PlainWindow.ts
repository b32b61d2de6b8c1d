import type { ConferenceModel } from '..';
import { type Session, SessionListener, SessionOptions, VeskoSDK } from '../library';
import { SilentWindow } from './SilentWindow';

/**
 * Joins the media session and feeds the conference's record as the program's window does, but shows nothing and sends
 * nothing. For tests of what a call consists of.
 */
export class PlainWindow extends SilentWindow {
  session?: Session;
  private abort?: () => void;

  override async initConference({ model }: { model: ConferenceModel }): Promise<void> {
    await super.initConference({ model });
    const joining = VeskoSDK.join(model.mediaAddress, model.get('participantToken') ?? '', new SessionOptions());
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

  override remove(): void {
    super.remove();
    this.abort?.();
    VeskoSDK.exit2(this.session);
    this.session = undefined;
  }

  private removal(): Promise<never> {
    return new Promise((_resolve, reject) => {
      this.abort = () => reject(new DOMException('The call is over', 'AbortError'));
    });
  }
}
