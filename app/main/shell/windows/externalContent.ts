import type { AppWindow, Rect, View } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { plainName } from '../../../shared/plainName';
import { container, TYPES } from '../container';
import { debounce } from '../timing/debounce';
import { askForRetry, withdrawRetry } from './askForRetry';

export const EXTERNAL_USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/108.0.5359.215 Safari/537.36';
const NAVIGATION_BAR_HEIGHT = 34;

function topOfContent(window: AppWindow, platform: string): number {
  if (platform === 'darwin') return NAVIGATION_BAR_HEIGHT + window.bounds().height - window.contentBounds().height;
  return platform === 'win32' || platform === 'linux' ? NAVIGATION_BAR_HEIGHT : 0;
}

function belowNavigationBar(window: AppWindow, platform: string): Rect {
  const { width, height } = window.contentBounds();
  const y = topOfContent(window, platform);
  return { x: 0, y, width, height: height - y };
}

interface ContentPlace {
  url: string;
  /** Of the window, until the page has one of its own. */
  title: string;
  /** Settles when the navigation bar's page is there. */
  bar: Promise<unknown>;
  platform: string;
  logger: Logger;
}

/**
 * Loads the address into the view, and lays that under the window's navigation bar whenever it has a page to show. Until
 * then the window's own page is seen there, and says what has gone wrong.
 */
export function showContent(window: AppWindow, view: View, { url, title, bar, platform, logger }: ContentPlace): void {
  const { contents } = view;
  const unavailable = container.get(TYPES.I18n).i18n.t('page-unavailable');
  let isShown = false;

  function show(): void {
    if (isShown) return;
    isShown = true;
    withdrawRetry(window.contents);
    window.attach(view, belowNavigationBar(window, platform));
    view.focus();
  }
  function hide(): void {
    isShown = false;
    window.detach(view);
  }
  async function offerRetry(): Promise<void> {
    hide();
    await bar;
    if (!isShown && (await askForRetry(window.contents, unavailable))) contents.reload();
  }
  const showTitle = () => window.setTitle(plainName(contents.navigation.title) || title);

  window.on(
    'resize',
    debounce(() => view.setBounds(belowNavigationBar(window, platform)), 0),
  );
  contents.on('title', showTitle);
  // A navigation bar that loads later than the outside page would give the window its own title.
  window.contents.on('title', showTitle);
  showTitle();
  contents.on('painted', show);
  contents.on('hung', hide);
  contents.on('crashed', () => offerRetry().catch(() => {}));
  contents.on('failed', ({ code, description, isPartial }) => {
    logger.error(`External URL load failed [${code}]: ${description}`);
    // The user may be at work in what there is.
    if (!isPartial || !isShown) offerRetry().catch(() => {});
  });
  contents.once('destroyed', () => logger.debug(`The content of ${url} is destroyed`));
  contents.load(url).catch((error) => {
    // The page's route has cancelled a redirect, as that of the corporate sign-in does with its result.
    if (error.message !== 'net::ERR_ABORTED') logger.warn(`Failed to load external URL "${url}": ${error}`);
  });
}

export function endWithParent(parent: AppWindow, view: View, logger: Logger): void {
  parent.once('closed', () => {
    view.destroy();
    logger.info('Parent window closed');
  });
}
