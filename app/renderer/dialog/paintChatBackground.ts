import { injector } from '../core/injector';
import { BackgroundCoverType } from '../records/settings';
import './chatBackground.css';

/** Lays the user's chat picture behind an area's content. Call it again after the settings' "change:gui". */
export function paintChatBackground($area: JQuery): void {
  const { transparency, backgroundCover } = injector.get('settings.model').gui;
  $area
    .removeClass(Object.values(BackgroundCoverType))
    .addClass(['chat-background', backgroundCover.value])
    .css('--chat-bg-opacity', String(transparency.value));
}
