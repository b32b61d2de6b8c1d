/*
 * Shows the title bar in several states for the gallery, without a host. Each example has a fake
 * window of its own, so that no state leaks into the next.
 */
import './TitleBar.css';
import './MenuBar.css';
import type { PageMenuItem, PageWindowState } from '../../runtime/api/page';
import type { GalleryPage } from '../../ui/GalleryPage';
import { FakePageWindow } from '../testing/FakePageRuntime';
import { TitleBar } from './TitleBar';

const menu = ['File', 'Edit', 'Language', 'Support'].map(
  (label): PageMenuItem => ({ key: label, label, type: 'normal', checked: false, enabled: true }),
);

function example(state: Partial<PageWindowState>, arrange?: (bar: TitleBar) => void) {
  return (place: HTMLElement) => {
    const window = new FakePageWindow();
    // Reported before the bar exists: a watcher is given the current state as soon as it
    // registers.
    window.report({ menu, ...state });
    const bar = new TitleBar(window, 'en', 'linux');
    bar.setTitle('Nerlo-Cordo');
    // Keeps the bar in the flow of its example and as wide as that.
    Object.assign(bar.element.style, { position: 'relative', width: '100%' });
    // Runs last, so an example can replace the title set above.
    arrange?.(bar);
    place.append(bar.element);
  };
}

export default {
  states: {
    Focused: example({}),
    'Maximised, in the background': example({ isMaximized: true, isFocused: false }),
    Downloading: example({}, (bar) => bar.setProgress(55)),
    'Debug mode and a long title': example({}, (bar) => {
      bar.isDebugging = true;
      bar.setTitle('Unread messages in the planning of the autumn release. '.repeat(5));
    }),
  },
} satisfies GalleryPage;
