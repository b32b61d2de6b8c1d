import type Backbone from 'backbone';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';

/** Anything but true or false, such as a click's event, flips the panel. */
export function toggleChatInfoPanel(closed?: unknown): void {
  const panel = channel('app-channel').request<Backbone.Model>(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
  if (!panel) return;
  panel.set('closed', typeof closed === 'boolean' ? closed : !panel.get('closed'));
  eventBus.trigger(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, panel);
}
