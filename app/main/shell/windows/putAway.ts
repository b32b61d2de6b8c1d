import type { AppWindow } from '../../../runtime/api';
import { container, TYPES } from '../container';

/** Takes the main window off the screen. During a call it stays in the task bar, where its title tells of the call. */
export function putAway(window: AppWindow): void {
  const { isInCall } = container.get(TYPES.ApplicationStateService);
  const leave = () => (isInCall ? window.minimize() : window.hide());
  if (container.get(TYPES.PlatformTarget) === 'darwin' && window.state.isFullScreen) {
    // Hidden in full screen, the window would leave an empty black desktop behind.
    window.once('leaveFullScreen', () => {
      leave();
      window.once(isInCall ? 'restore' : 'show', () => window.setFullScreen(true));
    });
    window.setFullScreen(false);
  } else {
    leave();
  }
}
