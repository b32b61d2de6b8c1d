/*
 * Opens the statistics of a participant in a dialog, and supplies the rule that closes such
 * dialogs when their participant goes.
 */
import type { ConferenceMemberModel, ConferenceModel } from '../../call-engine';
import { type Ending, tell, untilEvent } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';
import { ParticipantStatisticsView } from './ParticipantStatisticsView';

/** A dialog about somebody in a call goes with them, or with the call. */
export function untilMemberLeaves(member: ConferenceMemberModel, { members }: ConferenceModel): Ending {
  // The events also fire for other members, so the member is looked up each time. The dialog
  // closes when the lookup finds nothing; a reset that keeps the member leaves it open.
  return (close) => untilEvent(members, 'remove reset')(() => members.get(member) || close());
}

export function openStatistics(
  member: ConferenceMemberModel,
  conference: ConferenceModel,
  name = member.get('name') ?? '',
): void {
  // The result is dropped, since the dialog only informs. The line break in the title sets the
  // name on its own line.
  void tell({
    title: `${localizationManager.get('user-statistics')}\n${name}`,
    titleWrapping: true,
    optionalClass: 'participant-statistics',
    cancelBtn: localizationManager.get('close'),
    subview: { template: new ParticipantStatisticsView({ model: member, conference }), templateScrolling: true },
    until: [untilMemberLeaves(member, conference)],
  });
}
