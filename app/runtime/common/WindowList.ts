/*
 * Holds the open windows and ties each one in as it is added: its page gets the menu shortcuts, it
 * ends with its parent, and it leaves the list when closed. The host is told when no window is
 * left.
 */
import type { Contents } from '../api';
import type { BaseContents } from './BaseContents';
import type { ManagedView } from './ManagedView';
import type { ManagedWindow } from './ManagedWindow';
import { MenuKeys } from './MenuKeys';

/** The open windows, oldest first, and the rules that hold between them. */
export class WindowList<Page extends BaseContents & Contents = BaseContents & Contents> {
  private readonly windows = new Set<ManagedWindow<Page>>();
  private readonly menuKeys = new MenuKeys();

  constructor(private readonly onAllClosed: () => void) {}

  add(window: ManagedWindow<Page>): void {
    this.windows.add(window);
    this.menuKeys.reach(window.contents);
    window.on('menuChanged', () => this.menuKeys.changed(window));
    // Withdrawn when this window closes first, so a parent that lives on does not gather
    // listeners.
    const leaveParent = window.options.parent?.once('closed', () => window.destroy());
    // The count is checked again in the microtask, because a listener may have opened another
    // window by then.
    window.once('closed', () => {
      leaveParent?.();
      this.windows.delete(window);
      this.menuKeys.closed(window);
      // Later, so that the window's other listeners have heard of its end first.
      if (this.windows.size === 0) queueMicrotask(() => this.windows.size === 0 && this.onAllClosed());
    });
    window.on('focus', () => {
      // Emits blur only for a window that counted as focused until now.
      for (const other of this.all()) if (other !== window) other.report({ isFocused: false });
    });
  }

  addView(view: ManagedView<Page>): void {
    this.menuKeys.reach(view.contents);
  }

  all(): ManagedWindow<Page>[] {
    return [...this.windows];
  }

  holding(contents: Contents): ManagedWindow<Page> | undefined {
    return this.all().find((window) => [window, ...window.views].some((holder) => holder.contents === contents));
  }
}
