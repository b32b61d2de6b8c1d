import type { AppWindow } from '../../../runtime/api';
import { IpcApplicationStateEvent } from '../../../shared/channels';
import { SUPER_APP_LOADING_PAGE, Window } from '../../../shared/records';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { getQuitFlag } from '../entry/quitFlag';
import { askForRetry } from './askForRetry';
import { pageUrl } from './buildWindow';

const SOON_MS = 60_000;

/** Every reload comes by here, so that the page stores what it would store before a quit. */
export function reloadMessenger(window: AppWindow): void {
  const { contents } = window;
  // After crashes the window shows another page.
  if (!contents.navigation.url.startsWith(pageUrl(Window.Main))) return void loadMessenger(window).catch(() => {});
  sendToPage(contents, IpcApplicationStateEvent.reloading);
  contents.reload();
}

/** As after a start, without the chat that is open. */
export function loadMessenger({ contents }: AppWindow): Promise<void> {
  sendToPage(contents, IpcApplicationStateEvent.reloading);
  return contents.load(pageUrl(Window.Main));
}

/**
 * A page that crashes comes back by itself. The chat that was open may be what it has crashed on, so that stays closed. One
 * that crashes again within a minute waits for the user, but not for ever: out of sight nobody would miss it, nor their calls.
 */
export function reviveAfterCrash(window: AppWindow): void {
  const { contents } = window;
  const logger = container.get(TYPES.Logger);
  let crashedAt = Number.NEGATIVE_INFINITY;
  let isAsking = false;
  async function untilWanted(): Promise<void> {
    isAsking = true;
    try {
      await contents.load(pageUrl(SUPER_APP_LOADING_PAGE));
      const isWanted = askForRetry(contents, container.get(TYPES.I18n).i18n.t('messenger-crashed'));
      await Promise.race([isWanted, new Promise((resolve) => setTimeout(resolve, SOON_MS).unref())]);
    } finally {
      isAsking = false;
    }
  }
  contents.on('crashed', () => {
    // Not even the question can be shown.
    if (getQuitFlag() || isAsking) return;
    const isAgain = performance.now() - crashedAt < SOON_MS;
    crashedAt = performance.now();
    logger.error(`The messenger page has crashed${isAgain ? ' again' : ''}`);
    const wanted = isAgain ? untilWanted() : Promise.resolve();
    // The menu and a key can bring it back, too, and take the question away.
    wanted
      .then(() => loadMessenger(window))
      .catch((error) => logger.warn(`The messenger page was not loaded after its crash: ${error}`));
  });
}
