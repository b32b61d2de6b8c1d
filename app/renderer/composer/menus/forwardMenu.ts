import type { ContextMenuItem } from '../../components/context-menu';
import { localizationManager } from '../../core/i18n';
import { MESSAGE_TYPE, type MessageModel } from '../../records/messages';
import type { ComposerState } from '../modes/ComposerState';
import type { ForwardMode } from '../modes/ForwardMode';
import { forwardOptionsDictionary } from './forwardOptionsDictionary';

const icon = (iconType: string) => ({ iconType, iconNamespace: 'dropMenu' });
const isCaptionedFile = ({ attributes }: MessageModel) => attributes.type === MESSAGE_TYPE.FILE && attributes.message;

/** Captions can be hidden only while the sender is. */
export function forwardMenuItems(state: ComposerState, forward: ForwardMode): ContextMenuItem[] {
  const { forwardMessages, isHiddenLabel, isHiddenNameSender } = state.intent;
  const { t } = forwardOptionsDictionary();
  const captions = {
    option: 'change-visible-label',
    title: t(isHiddenLabel ? 'do-show-label' : 'do-hide-label'),
    icon: icon('forward'),
    action: () => forward.hide({ isHiddenNameSender: true, isHiddenLabel: !isHiddenLabel }),
  };
  return [
    ...(forwardMessages.some(isCaptionedFile) ? [captions] : []),
    {
      option: 'change-visible-name-sender',
      title: t(isHiddenNameSender ? 'do-show-name-sender' : 'do-hide-name-sender'),
      icon: { iconType: isHiddenNameSender ? 'password-visible' : 'password-hidden', iconNamespace: 'actions' },
      action: () => forward.hide({ isHiddenNameSender: !isHiddenNameSender, isHiddenLabel: false }),
    },
    {
      option: 'change-receiver',
      title: localizationManager.get('do-change-receiver'),
      icon: icon('edit'),
      action: () => forward.changeReceiver(),
    },
    {
      option: 'not-forward',
      title: localizationManager.get('do-not-forward'),
      icon: icon('delete'),
      action: () => forward.closeMessageForward(),
    },
  ];
}
