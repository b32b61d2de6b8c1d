import type { ConferenceMemberModel, ConferenceMembersCollection, Participant } from '../../call-engine';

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

/** `isPinned` when somebody has asked for the member, who may be shown already for want of others. */
export function selectMember(
  members: ConferenceMembersCollection,
  member: ConferenceMemberModel,
  isPinned = false,
): void {
  if (isPinned || !member.get('selected')) member.set({ isPinned });
  if (member.get('selected')) return;
  unselectMembers(members);
  member.set({ selected: true });
}

export function sendsPicture(participant: Participant | undefined): boolean {
  return Boolean(participant?.isStreamingVideo() || participant?.isStreamingSecondaryVideo());
}

export function sendsScreen(member: ConferenceMemberModel): boolean {
  return member.get('participant')?.isStreamingSecondaryVideo() ?? false;
}

const ownLast = (members: readonly ConferenceMemberModel[]) => [
  ...members.filter((member) => !member.isMe()),
  ...members.filter((member) => member.isMe()),
];

/** Whom the main area shows by itself: a shared screen, then a camera of this page, then any. Oneself only at last. */
export function chooseMember(
  members: ConferenceMembersCollection,
  page: readonly ConferenceMemberModel[],
): ConferenceMemberModel | undefined {
  const [ofPage, all] = [ownLast(page), ownLast(members.models)];
  const sendsVideo = (member: ConferenceMemberModel) => member.get('participant')?.isStreamingVideo();
  return all.find(sendsScreen) ?? ofPage.find(sendsVideo) ?? all.find(sendsVideo) ?? ofPage[0];
}
