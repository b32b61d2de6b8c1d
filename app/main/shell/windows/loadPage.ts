import type { AppWindow, Contents } from '../../../runtime/api';
import { container, TYPES } from '../container';

/** Ask before the load starts. Fails with "closed" when the window goes first. */
export function whenReadyToShow(window: AppWindow): Promise<void> {
  return new Promise((resolve, reject) => {
    window.once('readyToShow', resolve);
    window.once('closed', () => reject(new Error('closed')));
  });
}

/** Settles when the page has painted and is whole, so that its elements can be filled. */
export async function loadPage(window: AppWindow, url: string): Promise<void> {
  await Promise.all([whenReadyToShow(window), window.contents.load(url)]);
}

export interface PageFilling {
  title?: string;
  /** By element id. */
  texts: Record<string, string>;
  removedIds?: string[];
}

/** Runs in the page: it can use nothing but its arguments. */
function writeIntoPage({ title, texts, removedIds = [] }: PageFilling, theme: string, language: string): void {
  document.documentElement.lang = language;
  document.documentElement.setAttribute('data-theme', theme);
  if (title !== undefined) document.title = title;
  for (const [id, text] of Object.entries(texts)) {
    const element = document.getElementById(id);
    if (element) element.textContent = text;
  }
  for (const id of removedIds) document.getElementById(id)?.remove();
}

/** Runs in the page. Out of sight it gets no frames, and is as ready as it will be. */
function untilPainted(): Promise<void> {
  return new Promise((resolve) => {
    if (document.hidden) return resolve();
    addEventListener('visibilitychange', () => resolve(), { once: true });
    requestAnimationFrame(() => setTimeout(resolve));
  });
}

/** Settles when the page has painted what it holds now. */
export function whenPainted(window: AppWindow): Promise<void> {
  return window.contents.call(untilPainted);
}

/** Gives a page its theme and texts. They travel as data and become text, never markup or script. */
export function fillPage(window: AppWindow, filling: PageFilling): Promise<void> {
  const theme = container.get(TYPES.PersistentStorage).get('APP_THEME');
  return window.contents.call(writeIntoPage, filling, theme, container.get(TYPES.I18n).i18n.language);
}

/** Runs in the page. */
function writeTheme(theme: string): void {
  document.documentElement.setAttribute('data-theme', theme);
}

/** A window may stay open for long, as a document's does, and the user choose another theme meanwhile. */
export function passThemeOn(chooser: Contents): void {
  const theme = container.get(TYPES.PersistentStorage).get('APP_THEME');
  for (const { contents } of container.get(TYPES.Runtime).windows.all()) {
    // A page that is still loading reads the theme by itself.
    if (contents !== chooser) contents.call(writeTheme, theme).catch(() => {});
  }
}
