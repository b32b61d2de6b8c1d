import '../../ui/theme';
import { createElement, Fragment, type ReactNode } from 'react';
import { LANGUAGES, type Settings } from '../../shared/records';
import { resetAllStores } from '../../shared/stores';
import { addComponentSubview, removeComponentSubview, SubviewStore } from '../components/islands';
import { hoverTooltips } from '../components/tooltip';
import type { ShownView } from '../components/view';
import { appStateManager } from '../core/app-state';
import { channel, eventBus } from '../core/bus';
import { pageReload } from '../core/connectivity';
import { APP_TYPE } from '../core/consts';
import { installFakeHost } from '../core/host/testing';
import { localizationManager } from '../core/i18n';
import { injector } from '../core/injector';
import { cookieJarShim, localStorageManager } from '../core/storage';
import { mountPageFrame, rootContainer } from '../startup/mountPageFrame';
import { prepareViews } from '../startup/prepareViews';
import { registerServices } from '../startup/registerServices';
import { connectStage } from './connectStage';

export interface StageOptions {
  language?: 'ru' | 'en';
  /** Without one, the page points at a port of this machine where nothing listens. */
  server?: string;
  settings?: Partial<Settings>;
}

export interface Stage {
  host: ReturnType<typeof installFakeHost>;
  /** The frame's "page" container. */
  page: HTMLElement;
  /** Renders a view into the page, or into `place`. It is removed with the stage. */
  show<View extends ShownView>(view: View, place?: Element): View;
  /** Renders inside the page's one root, with all its providers. Appears with the next render, not at once. */
  render(content: ReactNode, place?: Element): { unmount(): void };
  /** Runs when the stage closes, before it takes the page down. */
  onClose(undo: () => void): void;
  close(): void;
}

/** A working page without host process and server, made of the program's own pieces. */
export async function openStage(options: StageOptions = {}): Promise<Stage> {
  const { language: code = 'en', server = 'http://127.0.0.1:9', settings } = options;
  const language = LANGUAGES.find((record) => record.code === code) ?? LANGUAGES[0];
  const undos: (() => unknown)[] = [];

  const host = installFakeHost({ server, language: code, settings });
  undos.push(() => host.uninstall(), forgetPageState, cookieJarShim());

  registerServices();
  injector.set('app.router', { showParams: {}, handleUserLogout: () => {} });
  undos.push(prepareViews());
  // Most repeat a text of the page. On a slow machine a test would then find two, under a pointer that rests for a second.
  hoverTooltips.disable();
  localStorageManager.init();
  undos.push(connectStage(server, options.server !== undefined));
  appStateManager.init(APP_TYPE.NERLO);
  localizationManager.resetDictionary();
  localizationManager.init(language);
  undos.push(
    () => appStateManager.stopListening(),
    () => localizationManager.stopListening(),
  );

  const root = await mountPageFrame();
  undos.push(() => {
    root.unmount();
    rootContainer().remove();
  });

  const page = document.getElementById('page') as HTMLElement;
  return {
    host,
    page,
    show(view, place = page) {
      view.render();
      if (!view.el.isConnected) place.append(view.el);
      undos.push(() => view.remove());
      return view;
    },
    render(content, place = page) {
      const key = addComponentSubview({ component: () => createElement(Fragment, null, content), container: place });
      return { unmount: () => removeComponentSubview(key) };
    },
    onClose: (undo) => void undos.push(undo),
    close() {
      for (const undo of undos.splice(0).reverse()) undo();
    },
  };
}

function forgetPageState(): void {
  // A failed test leaves it waiting for what has just let go, and the run would hang.
  pageReload.cancel();
  for (const key of [...SubviewStore.getState().subviews.keys()]) removeComponentSubview(key);
  resetAllStores();
  eventBus.off();
  for (const name of ['app-channel', 'chats-channel', 'socket-channel', 'search-channel'] as const) channel(name).off();
  localStorage.clear();
}
