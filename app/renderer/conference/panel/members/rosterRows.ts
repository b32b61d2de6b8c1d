import {
  type ConferenceParticipantModel,
  type ConferenceParticipantsModel,
  ROSTER_GROUPS,
  type RosterGroup,
} from '../../../call-engine';

/** A group's title or one of its members. */
export type RosterRow = RosterGroup | ConferenceParticipantModel;

/** The roster from top to bottom: each group that has somebody to show, in the order of their arrival. */
export function rosterRows(roster: ConferenceParticipantsModel, searchStr = ''): RosterRow[] {
  const text = searchStr.trim().toLowerCase();
  const isFound = ({ attributes: { name, userid } }: ConferenceParticipantModel) =>
    !text || [name, userid].some((field) => field?.toLowerCase().includes(text));
  return ROSTER_GROUPS.flatMap((group) => {
    const found = roster[group].filter(isFound);
    return found.length > 0 ? [group, ...found] : [];
  });
}
