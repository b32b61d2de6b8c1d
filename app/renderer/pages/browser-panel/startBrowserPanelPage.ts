/*
 * Connects the buttons of the bar to the navigation store. Each change of the store redraws the
 * whole bar from its state, and a click only calls an action and waits for the change to come
 * back. Whether the address has just been copied is kept here, beside the store.
 */
import { find, nameGlyphButtons } from '../common/dom';
import { createBrowserPanelNavigationStore } from './browserPanelNavigationStore';

const CHECK_MARK_MS = 1000;

const button = (id: string) => find<HTMLButtonElement>(`#${id}`);

export function startBrowserPanelPage(): void {
  const browserPanelNavigationStore = createBrowserPanelNavigationStore();
  const { getState } = browserPanelNavigationStore;
  let isCopied = false;

  function draw(): void {
    const { canGoBack, canGoForward, isLoading, url = '' } = getState();
    button('back').disabled = isLoading || !canGoBack;
    button('forward').disabled = isLoading || !canGoForward;
    button('reload').disabled = isLoading;
    button('copy').disabled = isLoading || isCopied;
    button('copy').classList.toggle('browser-panel__copy--done', isCopied);
    find('#address').textContent = url;
    document.body.ariaBusy = String(isLoading);
  }

  // The store knows nothing of the check mark, so it has to ask for the redraw itself.
  function showCheckMark(isShown: boolean): void {
    isCopied = isShown;
    draw();
  }

  async function copyAddress(): Promise<void> {
    const { url } = getState();
    // There is no address until the host's first report.
    if (!url) return;
    try {
      await navigator.clipboard.writeText(url);
      // Shown only once the clipboard has accepted the text. The button stays disabled meanwhile,
      // so clicks cannot overlap the timer.
      showCheckMark(true);
      setTimeout(() => showCheckMark(false), CHECK_MARK_MS);
    } catch (error) {
      console.error('Failed while tryong to copy url', error);
    }
  }

  nameGlyphButtons();
  browserPanelNavigationStore.subscribe(draw);
  // Taken from the state once: later updates set only the address and the flags.
  button('back').addEventListener('click', getState().goBack);
  button('forward').addEventListener('click', getState().goForward);
  button('reload').addEventListener('click', getState().reload);
  button('copy').addEventListener('click', copyAddress);
}
