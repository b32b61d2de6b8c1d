import { injector } from '../core/injector';
import { BackgroundCoverType, type GuiSettings } from '../records/settings';
import './chatBackground.css';

/** Lays the user's chat picture behind an area's content. Call it again after the settings' "change:gui". */
export function paintChatBackground($area: JQuery, gui: GuiSettings = injector.get('settings.model').gui): void {
  const { transparency, backgroundCover } = gui;
  $area
    .removeClass(Object.values(BackgroundCoverType))
    .addClass(['chat-background', backgroundCover.value])
    .css('--chat-bg-opacity', String(transparency.value));
}
