/*
 * Opens a menu with two view modes and a switch for hiding participants. The modes go out as one
 * bus event with a boolean, while the switch answers through the callback. Nothing is stored here,
 * so the caller has to pass the current choice at each opening.
 */
import { type MenuEntry, openMenu } from '../../components/kit/context-menu';
import { Icon } from '../../components/kit/icons';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';

const sendChangeMode = (isMosaic: boolean) => eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC, isMosaic);

/** Below the tool. `onHideParticipants` gets the new choice for those without picture and sound. */
export function openModeMenu(tool: Element, isHiding: boolean, onHideParticipants: (isHiding: boolean) => void): void {
  const items: MenuEntry[] = [
    {
      id: 'toggle-mosaic',
      label: localizationManager.get('mode-mosaic'),
      icon: (className) => <Icon.MosaicMode className={className} />,
      onClick: () => sendChangeMode(true),
    },
    {
      id: 'toggle-full-video',
      label: localizationManager.get('mode-speaker'),
      icon: (className) => <Icon.SpeakerMode className={className} />,
      onClick: () => sendChangeMode(false),
    },
    {
      id: 'hide-participants',
      label: localizationManager.get('hide-participants'),
      // The check mark shows that hiding is on now; a click then reports the opposite, so true
      // becomes false.
      icon: (className) =>
        isHiding ? <Icon.SingleCheckMark className={className} /> : <Icon.Empty className={className} />,
      onClick: () => onHideParticipants(!isHiding),
    },
  ];
  // Measured at opening, in viewport coordinates: the menu starts at the tool's lower left corner.
  const { left, bottom } = tool.getBoundingClientRect();
  openMenu({ x: left, y: bottom, items });
}
