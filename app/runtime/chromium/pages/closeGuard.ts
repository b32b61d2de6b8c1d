import { ignore } from '../../common/promises';
import type { Page } from '../engine/Engine';

/**
 * The browser does not tell when its window is asked to close, but it asks a page with a `beforeunload` listener.
 * Such a question with no navigation just before it is a close: it is refused here and handed to the host.
 */
export function guardClose({ link, targetId }: Page, isHeadless: boolean, onCloseRequest: () => void): void {
  let isNavigating = false;
  const note = (state: boolean) => (event: { frameId: string }) => {
    if (event.frameId === targetId) isNavigating = state;
  };
  link.on('Page.frameRequestedNavigation', note(true));
  link.on('Page.frameStartedNavigating', note(true));
  link.on('Page.frameStoppedLoading', note(false));
  link.on('Page.navigatedWithinDocument', note(false));
  link.on('Page.frameNavigated', ({ frame }) => note(false)({ frameId: frame.id }));
  link.on('Page.javascriptDialogOpening', async ({ type }) => {
    const isUnload = type === 'beforeunload';
    const isClose = isUnload && !isNavigating;
    // Without a screen nobody could answer an alert, and the page would stand still for good.
    if (isUnload || isHeadless) {
      await link.send('Page.handleJavaScriptDialog', { accept: isUnload && !isClose }).catch(ignore);
    }
    // Only now: the question raises its window, and would restore one that the host minimises in answer.
    if (isClose) onCloseRequest();
  });
}
