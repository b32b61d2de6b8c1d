import type { ConferenceMemberModel, ConferenceMembersCollection } from '../../call-engine';

/** The one member that the main area shows. */
export function selectedMember(members: ConferenceMembersCollection): ConferenceMemberModel | undefined {
  return members.findWhere({ selected: true });
}

/** The window hears only of the member that is selected next. The former one's tile learns it by this event. */
export function unselectMembers(members: ConferenceMembersCollection): void {
  const former = selectedMember(members);
  if (!former) return;
  members.unselect();
  former.trigger('update:video:stream', former);
}

export function selectMember(members: ConferenceMembersCollection, member: ConferenceMemberModel): void {
  if (member.get('selected')) return;
  unselectMembers(members);
  member.set({ selected: true });
}

/** Whom the main area shows by itself: a shared screen, then a camera of this page, then any camera. */
export function chooseMember(
  members: ConferenceMembersCollection,
  page: readonly ConferenceMemberModel[],
): ConferenceMemberModel | undefined {
  const sendsVideo = (member: ConferenceMemberModel) => member.get('participant')?.isStreamingVideo() ?? false;
  return members.findFirstWithStreamingSecondaryVideo() ?? page.find(sendsVideo) ?? members.find(sendsVideo) ?? page[0];
}
