import Backbone from 'backbone';
import type { Participant } from '../library';
import type { ParticipantInfo } from './ConferenceService';

interface ConferenceMemberAttributes {
  /** The participant's id on the media service. */
  id?: string;
  participant?: Participant;
  /** The signed-in user's own entry. */
  me?: boolean;
  confId?: string;
  status?: number;
  started?: number;
  ended?: number | null;
  /** A tile shows this member. */
  isRendered?: boolean;
  /** The main area shows this member. */
  selected?: boolean;
  /** Somebody has asked for that. Otherwise the member gives way to a better picture. */
  isPinned?: boolean;
  /** Of `PARTICIPANT_MEDIA_STREAM_TYPE`. */
  activeMediaStream?: number | null;
  selectedActiveMediaStream?: number | null;
  /** The user has swapped the tile's two pictures; `mode` names the one that the tile shows. */
  isForceSwitchVideo?: { state: boolean; mode?: string | null };
  isProblemBeginDiagnosed?: boolean;
  docSharingId?: string | null;
  nerloDocument?: unknown;
  mode?: string | null;
  userId?: string;
  veskoUserId?: string;
  name?: string;
  avatar?: ParticipantInfo['avatar'];
  userStatus?: number;
  handRaisedAt?: number | null;
  /** All that the server has told of the participant. */
  userData?: ParticipantInfo;
}

const SHOWN_OF_USER = ['userData', 'avatar', 'name', 'userId'] as const;

/**
 * Somebody in the media session. While selected, it raises "change:selected:media" and "change:selected:userData",
 * so that the main area follows one member without listening to all.
 */
export class ConferenceMemberModel extends Backbone.Model<ConferenceMemberAttributes> {
  override initialize(): void {
    this.on('change:media:primary change:media:secondary', () => {
      this.endSwap();
      this.tellSelected('media');
    });
    this.on('change', () => SHOWN_OF_USER.some((name) => this.hasChanged(name)) && this.tellSelected('userData'));
  }

  isMe(): boolean {
    return this.get('me') === true;
  }

  /** Until the server has said more, the media service's. */
  get shownName(): string {
    return this.get('name') || this.get('participant')?.getName() || '';
  }

  setMemberInfo(info: ParticipantInfo): void {
    const { avatar, name, userId = info._id, userStatus } = info;
    // An event that came during the request is the newer one.
    const { handRaisedAt = info.handRaisedAt } = this.attributes;
    this.set({
      avatar,
      name,
      userId,
      veskoUserId: this.id as string,
      userData: info,
      ...(userStatus !== undefined && { userStatus }),
      ...(handRaisedAt !== undefined && { handRaisedAt }),
    });
  }

  /** Ends with either picture. Their tile may be on another page by then. */
  private endSwap(): void {
    const { participant, isForceSwitchVideo } = this.attributes;
    if (participant?.isStreamingVideo() && participant.isStreamingSecondaryVideo()) return;
    if (isForceSwitchVideo?.state) this.set({ isForceSwitchVideo: { state: false, mode: null } });
  }

  private tellSelected(what: 'media' | 'userData'): void {
    if (this.get('selected')) this.trigger(`change:selected:${what}`, this);
  }
}
