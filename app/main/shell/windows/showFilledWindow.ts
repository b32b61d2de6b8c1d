import type { AppWindow } from '../../../runtime/api';
import type { Window } from '../../../shared/records';
import { container, TYPES } from '../container';
import { bringToFront, pageUrl } from './buildWindow';
import { fillPage, loadPage, type PageFilling, whenPainted } from './loadPage';

/** Loads the page and shows the window only once its filled page has painted. One that can't be filled is logged and destroyed. */
export async function showFilledWindow(
  window: AppWindow,
  page: Window,
  filling: () => PageFilling | Promise<PageFilling>,
  show = () => bringToFront(window),
): Promise<void> {
  try {
    await loadPage(window, pageUrl(page));
    await fillPage(window, await filling());
    await whenPainted(window);
    show();
  } catch (error) {
    if (window.state.isClosed) return;
    container.get(TYPES.Logger).error(`Failed to show ${page}: ${error}`);
    window.destroy();
  }
}
