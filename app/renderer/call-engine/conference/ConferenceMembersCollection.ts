import Backbone from 'backbone';
import { conferenceStatus } from '../../core/consts';
import type { Me, Participant } from '../library';
import { ConferenceMemberModel } from './ConferenceMemberModel';

/** The members of the media session, in the order in which they came. */
export class ConferenceMembersCollection extends Backbone.Collection<ConferenceMemberModel> {
  declare confId?: string;

  constructor(members?: ConferenceMemberModel[], options: { confId?: string } = {}) {
    super(members, { model: ConferenceMemberModel });
    this.confId = options.confId;
  }

  setNewMember(id: string, participant: Participant, me = false): void {
    this.add({
      id,
      participant,
      status: conferenceStatus.talking,
      isRendered: false,
      started: Date.now(),
      ended: null,
      selected: false,
      me,
      confId: this.confId,
    });
  }

  /** Whose video the main area shows by itself: a shared screen first, the user's own picture only for want of another. */
  findFirstWithStreamingVideo(me: Me | null | undefined): ConferenceMemberModel | undefined {
    const others = this.filter((member) => Boolean(member.get('participant')) && !member.isMe());
    return (
      others.find((member) => member.get('participant')?.isStreamingSecondaryVideo()) ??
      others.find((member) => member.get('participant')?.isStreamingVideo()) ??
      (me?.isStreamingVideo() ? this.get(me.getId()) : undefined) ??
      others[0]
    );
  }

  findFirstWithStreamingSecondaryVideo(): ConferenceMemberModel | undefined {
    return this.find((member) => member.get('participant')?.isStreamingSecondaryVideo() ?? false);
  }

  unselect(options: Backbone.ModelSetOptions = { silent: true }): void {
    for (const member of this.models) member.set({ selected: false, selectedActiveMediaStream: undefined }, options);
  }
}
