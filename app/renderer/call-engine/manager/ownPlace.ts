import { loginUserManager } from '../../connection/session';
import type { ConferenceModel } from '../conference/ConferenceModel';
import type { ConferenceParticipantModel } from '../conference/ConferenceParticipantModel';
import type { ConferenceAttributes } from '../conference/records';

/** One of `conferenceStatus`, whichever of the user's devices it comes from. */
export function ownStatusIn({ users }: ConferenceAttributes): number | undefined {
  return users?.find(({ id }) => id === loginUserManager.getUserId())?.status;
}

export async function fetchOwnEntry(conference: ConferenceModel): Promise<ConferenceParticipantModel | undefined> {
  const { conferenceParticipants: roster } = conference;
  await new Promise<void>((resolve) => roster.fetch({ success: resolve, error: () => resolve() }));
  return roster.getUser(loginUserManager.getUserId() ?? '');
}
