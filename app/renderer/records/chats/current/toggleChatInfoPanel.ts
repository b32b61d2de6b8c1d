import { attention, isCallDocked } from '../../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';

/** Here the style sheet lays an open column over the dialog instead of beside it. */
const NARROW_WINDOW = '(width <= 1000px)';

export const isInfoPanelOverChat = (): boolean => matchMedia(NARROW_WINDOW).matches && !isCallDocked();

/** There it takes a good part of the chat's room. */
export const isCallAboveChat = (): boolean => matchMedia(NARROW_WINDOW).matches && isCallDocked();

/** For a chat that the user has gone to. The panel must not cover what they came to read and write. */
export function showInfoPanelBesideChat(): void {
  if (!isInfoPanelOverChat()) toggleChatInfoPanel(false);
}

/** Anything but true or false, such as a click's event, flips the panel. `isAtOnce`: without a slide. */
export function toggleChatInfoPanel(closed?: unknown, { isAtOnce = false } = {}): void {
  const panel = channel('app-channel').request(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
  if (!panel) return;
  panel.set({ closed: typeof closed === 'boolean' ? closed : !panel.get('closed') }, { isAtOnce });
  eventBus.trigger(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, panel);
  attention.lookAgain();
}
