/*
 * Stands in for the runtime around a page, so that a real bridge script can run in a test or a
 * gallery. Messages go to a FakeHost, while window commands are only recorded as texts and change
 * no state. A test reports a new window state itself, and the watchers hear it at once.
 */
import { FakeHost } from '../../renderer/core/host/testing';
import type { PageRuntime, PageWindow, PageWindowState } from '../../runtime/api/page';
import type { Page } from '../../shared/records';

export class FakePageWindow implements PageWindow {
  readonly commands: string[] = [];
  readonly watchers = new Set<(state: PageWindowState) => void>();
  private state: PageWindowState = {
    isMaximized: false,
    isFocused: true,
    isFullScreen: false,
    canMinimize: true,
    canMaximize: true,
    hasFrame: false,
    menu: [],
  };

  watch(listener: (state: PageWindowState) => void) {
    this.watchers.add(listener);
    // A new watcher learns the present state at once, so reports made before it came are not lost.
    listener(this.state);
    return () => void this.watchers.delete(listener);
  }

  report(change: Partial<PageWindowState>): void {
    // A new object each time, so a state handed out earlier does not change.
    this.state = { ...this.state, ...change };
    for (const watcher of this.watchers) watcher(this.state);
  }

  minimize = () => void this.commands.push('minimize');
  toggleMaximize = () => void this.commands.push('toggleMaximize');
  close = () => void this.commands.push('close');
  reportMenuShown = () => void this.commands.push('reportMenuShown');
  activateMenuItem = (key: string) => void this.commands.push(key);
}

/** What a bridge script needs to run in this page, with an in-page host behind it. */
export function createFakePageRuntime(page: Page, platform = 'linux') {
  const host = new FakeHost(page);
  const window = new FakePageWindow();
  const runtime: PageRuntime = {
    ...host.transport,
    platform,
    arch: 'x64',
    window,
    // Sets a real global, so starting another bridge replaces the members of the one before.
    expose: (name, value) => Reflect.set(globalThis, name, value),
  };
  return { host, window, runtime };
}
