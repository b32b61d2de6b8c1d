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
  link.on('Page.javascriptDialogOpening', ({ type }) => {
    const isUnload = type === 'beforeunload';
    // Without a screen nobody could answer an alert, and the page would stand still for good.
    if (isUnload || isHeadless) link.tell('Page.handleJavaScriptDialog', { accept: isUnload && isNavigating });
    if (isUnload && !isNavigating) onCloseRequest();
  });
}
