/*
 * Builds a switch that shows the opposite of isMuted: a muted chat has it off, and turning it on
 * calls setMuted(false).
 */
import { SwitchComponent, SwitchInputModel } from '../../components/controls/switch';
import { localizationManager } from '../../core/i18n';
import type { AnyChat } from '../../records/chats';

/** Moves at once under the user's hand, and afterwards stands where the record says. */
export function createNotificationsSwitch(chat: AnyChat): SwitchComponent {
  const showRecord = () => view.setCheck(!chat.get('isMuted'));
  const view = new SwitchComponent({
    model: new SwitchInputModel({
      title: localizationManager.get('receive-notifications'),
      classTitle: 'info-panel-settings__title',
      checked: !chat.get('isMuted'),
      // Runs after a failure too, so a change that did not succeed puts the switch back.
      onToggle: (isOn) => chat.setMuted(!isOn).then(showRecord, showRecord),
    }),
  });
  view.listenTo(chat, 'change:isMuted', showRecord);
  return view;
}
