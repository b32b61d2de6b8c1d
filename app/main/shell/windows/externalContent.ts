import type { AppWindow, Rect, View } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { debounce } from '../timing/debounce';
import { bringToFront } from './buildWindow';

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

/** Lays the view under the window's navigation bar, keeps it there, and loads the address into it. */
export function showContent(
  window: AppWindow,
  view: View,
  { url, platform, logger }: { url: string; platform: string; logger: Logger },
): void {
  const { contents } = view;
  window.attach(view, belowNavigationBar(window, platform));
  view.focus();
  window.on(
    'resize',
    debounce(() => view.setBounds(belowNavigationBar(window, platform)), 0),
  );
  const showTitle = () => contents.navigation.title && window.setTitle(contents.navigation.title);
  contents.on('title', showTitle);
  // A navigation bar that loads later than the outside page would give the window its own title.
  window.contents.on('title', showTitle);
  const stopWaiting = contents.on('loading', (isLoading) => {
    if (isLoading) return;
    stopWaiting();
    bringToFront(window);
  });
  contents.on('failed', ({ code, description }) => logger.error(`Failed to load: ${code} ${description}`));
  contents.once('destroyed', () => logger.debug(`The content of ${url} is destroyed`));
  contents.load(url).catch((error) => {
    // The page's route has cancelled a redirect, as that of the corporate sign-in does with its result.
    if (error.message !== 'net::ERR_ABORTED') logger.warn(`Failed to start loading ${url}: ${error}`);
  });
}

export function endWithParent(parent: AppWindow, view: View, logger: Logger): void {
  parent.once('closed', () => {
    view.destroy();
    logger.info('Parent window closed');
  });
}
