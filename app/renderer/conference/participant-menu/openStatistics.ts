import type { ConferenceMemberModel, ConferenceModel } from '../../call-engine';
import { type ConfirmModalOptions, ConfirmModalView } from '../../components/popup';
import { localizationManager } from '../../core/i18n';
import { ParticipantStatisticsView } from './ParticipantStatisticsView';

/** A dialog about somebody in a call. It goes with them, or with the call. */
export function openMemberDialog(
  member: ConferenceMemberModel,
  { members }: ConferenceModel,
  options: ConfirmModalOptions,
): ConfirmModalView {
  const dialog = new ConfirmModalView(options);
  dialog.listenTo(members, 'remove reset', () => members.get(member) || dialog.remove());
  return dialog.open();
}

export function openStatistics(
  member: ConferenceMemberModel,
  conference: ConferenceModel,
  name = member.get('name') ?? '',
): ConfirmModalView {
  return openMemberDialog(member, conference, {
    title: `${localizationManager.get('user-statistics')}\n${name}`,
    titleWrapping: true,
    optionalClass: 'participant-statistics',
    cancelBtn: localizationManager.get('close'),
    subview: { template: new ParticipantStatisticsView({ model: member, conference }), templateScrolling: true },
  });
}
