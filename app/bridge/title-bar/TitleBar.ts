import type { PageWindow, PageWindowState } from '../../runtime/api/page';
import { ProgressBarState, TITLE_BAR_CONTENT_AREA } from '../../shared/records/windows';
import { MenuBar } from './MenuBar';
import menuStyles from './MenuBar.css?inline';
import { part } from './part';
import styles from './TitleBar.css?inline';

/** On a grid of 10, with hairlines on half pixels so that they stay sharp. */
const COMMANDS = {
  minimize: { ru: 'Свернуть', en: 'Minimize', glyph: 'M0 5.5h10' },
  maximize: {
    ru: 'Развернуть',
    en: 'Maximize',
    glyph: 'M1.5.5h7a1 1 0 0 1 1 1v7a1 1 0 0 1-1 1h-7a1 1 0 0 1-1-1v-7a1 1 0 0 1 1-1Z',
  },
  restore: {
    ru: 'Восстановить',
    en: 'Restore',
    glyph: 'M1.5 2.5h5a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-5a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1ZM2.5 0.5h5a2 2 0 0 1 2 2v5',
  },
  close: { ru: 'Закрыть', en: 'Close', glyph: 'm0 0 10 10M10 0 0 10' },
};
type Command = keyof typeof COMMANDS;

const sheet = new CSSStyleSheet();
sheet.replaceSync(styles + menuStyles);

/** The frame of the main window, drawn inside its page. Its colours are the theme's, so it follows a change at once. */
export class TitleBar {
  readonly element: HTMLElement;
  readonly menu: MenuBar;
  private percent: number = ProgressBarState.disabled;
  private state: PageWindowState | undefined;
  private readonly progress = part('div', 'progress-bar');
  private readonly title = part('div', 'title-bar__title', document.title);
  private readonly debugging = part('div', 'title-bar__debugging', 'debugging');
  private readonly minimize: HTMLElement;
  private readonly maximize: HTMLElement;
  private readonly close: HTMLElement;
  private readonly stopWatching: () => void;

  constructor(
    window: PageWindow,
    private readonly language: string | undefined,
    platform: string,
  ) {
    this.menu = new MenuBar(window, platform);
    this.minimize = this.createButton('minimize', () => window.minimize());
    this.maximize = this.createButton('maximize', () => window.toggleMaximize());
    this.close = this.createButton('close', () => window.close());
    this.isDebugging = false;
    this.setProgress(ProgressBarState.disabled);

    const controls = part('div', 'title-bar__controls', this.debugging, this.minimize, this.maximize, this.close);
    this.element = part('div', 'title-bar', this.progress, this.menu.element, this.title, controls);
    this.stopWatching = window.watch((state) => this.follow(state));
  }

  get isDebugging(): boolean {
    return !this.debugging.hidden;
  }

  set isDebugging(isDebugging: boolean) {
    this.debugging.hidden = !isDebugging;
  }

  /** The bar stands beside the body, which becomes the area below it: none of the page's elements has to move. */
  attachTo(page: Document): void {
    if (!page.adoptedStyleSheets.includes(sheet)) page.adoptedStyleSheets.push(sheet);
    page.body.id = TITLE_BAR_CONTENT_AREA;
    page.body.after(this.element);
  }

  /** Shows what an earlier bar showed until the host says otherwise, so that a new one does not flicker. */
  takeOver(earlier: TitleBar): void {
    this.isDebugging = earlier.isDebugging;
    this.setProgress(earlier.percent);
    if (earlier.state && !this.state) this.follow(earlier.state);
    this.menu.returnTo(earlier.menu.place);
  }

  setTitle(title: string): void {
    this.title.textContent = title;
  }

  setProgress(percent: number): void {
    this.percent = percent;
    this.progress.style.transition = percent <= 0 ? 'none' : 'width 0.3s linear';
    this.progress.style.width = `${Math.max(percent, 0)}%`;
  }

  dispose(): void {
    this.stopWatching();
    this.menu.close();
    this.element.remove();
  }

  private follow(state: PageWindowState): void {
    const { isMaximized, isFocused, canMinimize, canMaximize, hasFrame, menu } = state;
    this.state = state;
    this.menu.show(menu);
    this.element.classList.toggle('title-bar--inactive', !isFocused);
    this.label(this.maximize, isMaximized ? 'restore' : 'maximize');
    this.minimize.hidden = hasFrame || !canMinimize;
    this.maximize.hidden = hasFrame || !canMaximize;
    this.close.hidden = hasFrame;
    this.element.classList.toggle('title-bar--framed', hasFrame);
  }

  private createButton(command: Command, run: () => void): HTMLElement {
    const button = part('button', `title-bar__button title-bar__button--${command}`);
    button.type = 'button';
    button.addEventListener('click', run);
    // As with the system's buttons, a click leaves the caret where the user was writing.
    button.addEventListener('mousedown', (event) => event.preventDefault());
    this.label(button, command);
    return button;
  }

  private label(button: HTMLElement, command: Command): void {
    const name = COMMANDS[command][this.language === 'en' ? 'en' : 'ru'];
    if (button.title === name) return;
    button.title = name;
    button.ariaLabel = name;
    button.innerHTML = `<svg viewBox="0 0 10 10" aria-hidden="true"><path d="${COMMANDS[command].glyph}"/></svg>`;
  }
}
