import type { ContextMenuItem } from '../../components/context-menu';
import { localizationManager } from '../../core/i18n';
import { MESSAGE_TYPE, type MessageModel } from '../../records/messages';
import type { ComposerState } from '../modes/ComposerState';
import type { ModeSwitch } from '../modes/ModeSwitch';
import { forwardOptionsDictionary } from './forwardOptionsDictionary';

const icon = (iconType: string) => ({ iconType, iconNamespace: 'dropMenu' });
const isCaptionedFile = ({ attributes }: MessageModel) => attributes.type === MESSAGE_TYPE.FILE && attributes.message;

/** Captions can be hidden only while the sender is. */
export function forwardMenuItems(state: ComposerState, modes: ModeSwitch): ContextMenuItem[] {
  const { forwardMessages, isHiddenLabel, isHiddenNameSender } = state.intent;
  const { t } = forwardOptionsDictionary();
  const captions = {
    option: 'change-visible-label',
    title: t(isHiddenLabel ? 'do-show-label' : 'do-hide-label'),
    icon: icon('forward'),
    action: () => modes.hideInForward({ isHiddenNameSender: true, isHiddenLabel: !isHiddenLabel }),
  };
  return [
    ...(forwardMessages.some(isCaptionedFile) ? [captions] : []),
    {
      option: 'change-visible-name-sender',
      title: t(isHiddenNameSender ? 'do-show-name-sender' : 'do-hide-name-sender'),
      icon: icon('edit'),
      action: () => modes.hideInForward({ isHiddenNameSender: !isHiddenNameSender, isHiddenLabel: false }),
    },
    {
      option: 'change-receiver',
      title: localizationManager.get('do-change-receiver'),
      icon: icon('edit'),
      action: () => modes.changeReceiver(),
    },
    {
      option: 'not-forward',
      title: localizationManager.get('do-not-forward'),
      icon: icon('delete'),
      action: () => modes.closeMessageForward(),
    },
  ];
}
