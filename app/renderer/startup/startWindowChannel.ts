import { appStateManager } from '../core/app-state';
import { BROADCAST_CHANNEL_MESSAGE, BROADCAST_CHANNEL_NAME } from '../core/consts';
import { broadcastChannelManager } from '../core/storage';

export function startWindowChannel(): void {
  // Twice: through the first opening the page hears what it sends through the second.
  broadcastChannelManager.init();
  broadcastChannelManager.init();
  if (window.name === BROADCAST_CHANNEL_NAME.SIGN_IN_BY_OMBRA_2024) {
    addEventListener('beforeunload', leaveSignInWindow, { once: true });
  }
}

/** The page that opened this window waits for an outcome; without one it must learn that none will come. */
function leaveSignInWindow(): void {
  const isFinished = typeof appStateManager.getOAuthNerloOmbraInfo()?.isSuccess === 'boolean';
  if (!isFinished) broadcastChannelManager.sendContextMessage(BROADCAST_CHANNEL_MESSAGE.CLOSE_WINDOW);
  broadcastChannelManager.closeContext();
}
