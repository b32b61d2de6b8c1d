import { ALL_GROUP_MEMBERS } from '../../core/consts';

/** What the member picker of a selective call knows. An empty list is null. */
export interface MemberChoice {
  selected: string[] | typeof ALL_GROUP_MEMBERS | null;
  excluded: string[] | null;
  /** The picker opened with nobody ticked or was reset since: the excluded are then not all who are unticked. */
  beganFromNobody: boolean;
  /** The ticked members' ids, also after "Select all"; null until every member is loaded. */
  allSelectedIds: string[] | null;
}

/** With neither list the whole group rings. */
export interface WhomToRing {
  selectedParticipants: string[] | null;
  excludedParticipants: string[] | null;
}

const only = (ids: string[] | null): WhomToRing => ({ selectedParticipants: ids, excludedParticipants: null });
const allBut = (ids: string[] | null): WhomToRing => ({ selectedParticipants: null, excludedParticipants: ids });

/** The shorter list, as long as it rings nobody who is unticked. Nothing when nobody would ring. */
export function chooseWhomToRing(choice: MemberChoice, usersCount: number): WhomToRing | undefined {
  const { selected, excluded, beganFromNobody, allSelectedIds } = choice;
  if (!selected?.length) return undefined;
  const excludesFew = excluded !== null && excluded.length < (usersCount - 1) / 2;
  if (selected !== ALL_GROUP_MEMBERS) {
    return excluded?.length && excludesFew && !beganFromNobody ? allBut(excluded) : only(selected);
  }
  if (!excluded?.length) return allBut(null);
  if (excludesFew || !allSelectedIds) return allBut(excluded);
  return allSelectedIds.length > 0 ? only(allSelectedIds) : undefined;
}
