import type { EditCommand, PageContextMenu } from '../../../api';
import type { showContextMenu } from './contextMenu';

export type AgentReports = {
  ready: [];
  frameReady: [];
  painted: [];
  title: [title: string];
  newWindow: [url: string];
  foreignNavigation: [url: string];
  tabbedOut: [key: 'Tab' | 'Shift+Tab'];
  shortcut: [chord: string, isRepeat: boolean];
  edit: [command: EditCommand];
  madeFile: [url: string, name: string, base64: string];
  inspect: [];
  pressed: [isOnFrame: boolean];
  /** Where the hand holds the window, in the screen's own pixels: the page may be zoomed. */
  drag: [x: number, y: number];
  toggleMaximize: [];
  fullScreen: [isOn: boolean];
  close: [];
  shareScreen: [];
  shareScreenAnswered: [];
  windowChanged: [];
  requestFailed: [url: string, sentTime: number, id: string];
};

export interface AgentOrders {
  chords?: string[];
  contextMenu?: PageContextMenu;
  /** The next `beforeunload` comes from a load, not from the window's close button. */
  isLeaving?: boolean;
  grant?: object | null;
  resend?: { id: string; isAllowed: boolean };
}

export interface AgentSettings {
  binding: string;
  wishEvent: string;
  guardsClose: boolean;
  isApplicationPage: boolean;
}

/** Runs, as source, in a world of its own that the page cannot see: it makes a browser's page act as a window's. */
export function startAgent(settings: AgentSettings, showMenu: typeof showContextMenu): void {
  const globals = globalThis as unknown as Record<string, unknown>;
  const isTop = window === window.top;
  const orders: AgentOrders = {};
  const BROWSER_KEYS =
    /^(F([135-7]|1[0-2])|(CTRL|META)\+(SHIFT\+)?([DF-HJL-PR-TW]|F[45]|TAB)|CTRL\+SHIFT\+([BCIQ]|DELETE))$/;

  function report<Name extends keyof AgentReports>(name: Name, ...args: AgentReports[Name]): void {
    (globals[settings.binding] as (text: string) => void)(JSON.stringify([name, ...args]));
  }

  /** Acts once the page has had its turn and did not claim the event, however far it let it travel. */
  function unlessClaimed<Type extends keyof WindowEventMap>(type: Type, act: (event: WindowEventMap[Type]) => void) {
    addEventListener(
      type,
      (event) => {
        const turn = new AbortController();
        const afterPage = ({ currentTarget }: Event) => {
          if (!event.cancelBubble && currentTarget !== window) return;
          turn.abort();
          if (!event.defaultPrevented) act(event);
        };
        for (const node of event.composedPath()) {
          for (const capture of [true, false]) node.addEventListener(type, afterPage, { capture, signal: turn.signal });
        }
        setTimeout(() => turn.abort());
      },
      true,
    );
  }

  function chordOf(event: KeyboardEvent): string {
    // By place where the layout has no Latin letters, so that Ctrl+R also works on a Russian keyboard.
    const key = /^[a-z]$/i.test(event.key) ? event.key : event.code.replace(/^(Key|Digit)/, '');
    const modifiers = [
      event.ctrlKey && 'CTRL',
      event.altKey && 'ALT',
      event.shiftKey && 'SHIFT',
      event.metaKey && 'META',
    ];
    return [...modifiers, key.toUpperCase()].filter(Boolean).join('+');
  }

  function onKey(event: KeyboardEvent): void {
    if (!event.isTrusted) return;
    const chord = chordOf(event);
    const isShortcut = orders.chords?.includes(chord);
    const showsSource = chord === 'CTRL+U' && !(event.target as HTMLElement).isContentEditable;
    // The page still hears the browser's keys; only the browser does not.
    if (isShortcut || showsSource || BROWSER_KEYS.test(chord)) event.preventDefault();
    if (!isShortcut) return;
    event.stopImmediatePropagation();
    report('shortcut', chord, event.repeat);
  }

  /** The browser then goes round within the page, and may have begun to when this looks. */
  function watchTab(): void {
    let hasLeft = false;
    let check: ReturnType<typeof setTimeout> | undefined;
    addEventListener('focusout', ({ relatedTarget }) => {
      hasLeft = relatedTarget === null;
    });
    const onTab = (event: KeyboardEvent) => {
      if (!event.isTrusted || !/^(SHIFT\+)?TAB$/.test(chordOf(event))) return;
      // Two fast ones are looked at together: each would report the same way out.
      if (check === undefined) hasLeft = false;
      clearTimeout(check);
      check = setTimeout(() => {
        check = undefined;
        if (event.defaultPrevented) return;
        const focused = document.activeElement;
        // An inner frame takes the focus without being named.
        if (focused === document.body || (hasLeft && focused?.localName !== 'iframe'))
          report('tabbedOut', event.shiftKey ? 'Shift+Tab' : 'Tab');
      });
    };
    addEventListener('keydown', onTab, true);
  }

  /** The reading starts within the click: a page may revoke the address in its very next line. */
  async function handOverMadeFile(url: string, name: string): Promise<void> {
    const content = await (await fetch(url)).blob();
    const reader = new FileReader();
    // A "data:" address is the content itself, and addresses are logged.
    const address = url.replace(/,.*/s, '');
    reader.onload = () => report('madeFile', address, name, String(reader.result).split(',')[1] ?? '');
    reader.readAsDataURL(new Blob([content]));
  }

  function watchLinks(): void {
    const onClick = (event: MouseEvent) => {
      const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
      if (!link?.href || link.hasAttribute('download') || event.button > 1) return;
      const asksForWindow = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
      if (!asksForWindow && link.target !== '_blank') return;
      event.preventDefault();
      report('newWindow', link.href);
    };
    unlessClaimed('click', onClick);
    unlessClaimed('auxclick', onClick);
    // The browser would open a dropped file or link in a window of its own.
    unlessClaimed('dragover', (event) => {
      if ((event.target as Element).matches(':read-write') && !event.dataTransfer?.types.includes('Files')) return;
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'none';
    });
    (globals.navigation as EventTarget | undefined)?.addEventListener('navigate', (event) => {
      const { destination, downloadRequest } = event as unknown as {
        destination: { url: string; sameDocument: boolean };
        downloadRequest: string | null;
      };
      // An outside page may forbid reading it; there the browser saves it.
      if (settings.isApplicationPage && downloadRequest !== null && isTop && /^(blob|data):/.test(destination.url)) {
        event.preventDefault();
        handOverMadeFile(destination.url, downloadRequest).catch(console.error);
      }
      if (destination.sameDocument || downloadRequest !== null) return;
      if ((isTop ? /^https?:/ : /^(https?|about|blob|data):/).test(destination.url)) {
        orders.isLeaving = true;
        // The page may still call the navigation off.
        setTimeout(() => Object.assign(orders, { isLeaving: false }));
        return;
      }
      event.preventDefault();
      if (isTop) report('foreignNavigation', destination.url);
    });
  }

  function watchPointer(): void {
    const isOnFrame = (event: MouseEvent, ...parts: string[]) =>
      isTop &&
      event.isTrusted &&
      event.button === 0 &&
      event.target instanceof Element &&
      parts.includes(getComputedStyle(event.target).getPropertyValue('--window-drag').trim());
    const isOnDragArea = (event: MouseEvent) => isOnFrame(event, 'drag');
    const onPress = (event: PointerEvent) => event.isTrusted && report('pressed', isOnFrame(event, 'drag', 'button'));
    addEventListener('pointerdown', onPress, true);
    const drag = ({ clientX, clientY }: MouseEvent) =>
      report('drag', clientX * devicePixelRatio, clientY * devicePixelRatio);
    let hasBegunThere = false;
    addEventListener(
      'mousedown',
      (event) => {
        const isThere = isOnDragArea(event);
        if (event.detail === 1) hasBegunThere = isThere;
        if (isThere) drag(event);
      },
      true,
    );
    // The first half may have pressed "Maximize", which the larger window has drawn away from under the mouse.
    addEventListener('dblclick', (event) => hasBegunThere && isOnDragArea(event) && report('toggleMaximize'), true);
    if (isTop) addEventListener('fullscreenchange', () => report('fullScreen', document.fullscreenElement !== null));
    unlessClaimed('contextmenu', (event) => {
      event.preventDefault();
      if (!orders.contextMenu || !event.isTrusted) return;
      showMenu(event, orders.contextMenu, {
        edit: (command) => report('edit', command),
        inspect: () => report('inspect'),
      });
    });
  }

  function watchDocument(): void {
    addEventListener('DOMContentLoaded', () => {
      const reportTitle = () => report('title', document.title);
      reportTitle();
      if (document.head) {
        new MutationObserver(reportTitle).observe(document.head, {
          subtree: true,
          childList: true,
          characterData: true,
        });
      }
      // A page out of sight gets no frames, and is as ready as it will be.
      if (document.hidden) report('painted');
      else requestAnimationFrame(() => setTimeout(() => report('painted')));
    });
    addEventListener('visibilitychange', () => document.readyState !== 'loading' && report('painted'));
    for (const type of ['resize', 'visibilitychange', 'focus', 'blur']) {
      addEventListener(type, () => report('windowChanged'));
    }
    if (!settings.guardsClose) return;
    // Makes the browser ask the host before it closes the window; to the page, a refused close never happened.
    addEventListener('beforeunload', (event) => {
      const { isLeaving } = orders;
      orders.isLeaving = false;
      if (isLeaving || !event.isTrusted) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    });
  }

  globals.obey = ({ grant, resend, ...changes }: AgentOrders) => {
    Object.assign(orders, changes);
    if (resend) dispatchEvent(new CustomEvent(`${settings.wishEvent}-${resend.id}`, { detail: resend.isAllowed }));
    if (grant === undefined) return;
    dispatchEvent(new CustomEvent(`${settings.wishEvent}-grant`, { detail: JSON.stringify(grant) }));
  };
  addEventListener(settings.wishEvent, (event) => {
    const [name, url, sentTime, id] = JSON.parse((event as CustomEvent).detail);
    if (name === 'newWindow') report(name, String(url));
    else if (name === 'requestFailed') report(name, String(url), Number(sentTime), String(id));
    else if (isTop && ['close', 'shareScreen', 'shareScreenAnswered'].includes(name)) report(name);
  });
  addEventListener('keydown', onKey, true);
  watchLinks();
  watchPointer();
  if (isTop) {
    watchTab();
    watchDocument();
  }
  report(isTop ? 'ready' : 'frameReady');
}
