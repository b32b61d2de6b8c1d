import type { Contents, Rect, View, ViewOptions } from '../api';
import type { BaseContents, TabKey } from './BaseContents';
import type { ViewSurface } from './Surface';

export class ManagedView<Page extends BaseContents & Contents = BaseContents & Contents> implements View {
  bounds: Rect = { x: 0, y: 0, width: 800, height: 600 };
  /** Takes the view out of the window that it is attached to. */
  leaveWindow: (() => void) | undefined;
  /** Gives the keyboard to the page of that window. */
  leavePage: ((key: TabKey) => void) | undefined;

  constructor(
    readonly contents: Page,
    readonly surface: ViewSurface,
    readonly options: ViewOptions,
  ) {
    contents.on('tabbedOut', (key) => this.leavePage?.(key));
    contents.once('destroyed', () => this.leaveWindow?.());
  }

  setBounds(bounds: Rect): void {
    if (this.contents.isDestroyed) return;
    this.bounds = { ...bounds };
    this.surface.setBounds(bounds);
  }

  focus(): void {
    if (this.leaveWindow) this.surface.focus();
  }

  destroy(): void {
    this.contents.destroy();
  }
}
