import type { ConferenceMemberModel, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { APP_EVENTS, channel } from '../../core/bus';
import { route } from '../../records/living';
import { selectMember, sendsScreen } from '../participants';

export interface Spotlight {
  conferenceId?: string | number;
  veskoUserId?: string | number;
  userId?: string | number;
  /** For everybody in the call. */
  isSpotlight?: boolean;
}

/**
 * Brings somebody into the main area: for everybody, as an administrator wishes, or for this user. Who is named before
 * they are there, as while the call is being joined, is shown as soon as they come.
 */
export class Pins {
  private awaitedId?: unknown;
  private readonly stops = [
    // Nobody pins somebody for all in a private call. The user's own wish counts there, too.
    route(channel('socket-channel'), {
      [APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT]: (pinned) => {
        if (!this.model.isPrivate()) this.handleSpotlight(pinned);
      },
    }),
    route(channel('app-channel'), {
      [APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT]: (participant) => this.handleSpotlight(participant),
    }),
    route(this.model.members, {
      add: (member: ConferenceMemberModel) => member.id === this.awaitedId && this.show(member),
    }),
  ];

  constructor(
    private readonly model: ConferenceModel,
    private readonly state: ConferenceStateModel,
  ) {}

  end(): void {
    for (const stop of this.stops) stop();
  }

  private handleSpotlight({ conferenceId, veskoUserId }: Spotlight): void {
    if (conferenceId !== this.model.id || !veskoUserId) return;
    const member = this.model.members.get(veskoUserId);
    if (member) this.show(member);
    else this.awaitedId = veskoUserId;
  }

  private show(member: ConferenceMemberModel): void {
    this.awaitedId = undefined;
    // Whoever shares a screen is brought forward for it, not for themselves.
    selectMember(this.model.members, member, !sendsScreen(member));
    if (!this.state.get('isFullVideo')) this.state.set({ isMosaicVideo: false });
  }
}
