import type { AppWindow, Contents } from '../../../runtime/api';
import { Bridge, IpcConferenceEvent } from '../../../shared/channels';
import { type CallRequest, type ConferenceData, Window } from '../../../shared/records';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { buildCentredWindow, pageUrl } from './buildWindow';
import { fillPage, loadPage, whenPainted } from './loadPage';

/** Callers who ring again at once find it there, and a late click on it hits nothing beneath. */
const LINGER_MS = 500;

function conferenceDataOf({ confIsIncoming: _, ...request }: CallRequest): ConferenceData {
  const server = container.get(TYPES.PersistentStorage).get('APP_SERVER_ADDRESS');
  const avatar = `${server}/api/v2/avatar/${request.confAvatar}`;
  // The call must ring also where no address can be made for the picture.
  return { ...request, confAvatar: request.confAvatar && URL.canParse(avatar) ? new URL(avatar).href : undefined };
}

/** The page shows the call itself while this window can't. */
function tellPage(isShown: boolean): void {
  const messenger = container.get(TYPES.ApplicationStateService).findMainWindow();
  sendToPage(messenger?.contents, IpcConferenceEvent.requestShown, isShown);
  // Who works in the main window, in a service perhaps, hears it ring, and goes on writing there.
  if (isShown || !messenger || messenger.state.isFocused) return;
  messenger.showAside();
  container.get(TYPES.SuperAppService).returnToMessenger();
}

async function fill(window: AppWindow, request: CallRequest): Promise<void> {
  const { t } = container.get(TYPES.I18n).i18n;
  sendToPage(window.contents, IpcConferenceEvent.setConferenceData, conferenceDataOf(request));
  await fillPage(window, {
    title: t('app-full-name'),
    texts: { incoming_call_title: t('incoming_call'), participants_title: request.confUsersCount ?? '' },
  });
  await whenPainted(window);
}

/** Runs in the page: nobody can take a call that is over. */
function takeNoPress(): void {
  document.body.inert = true;
}

interface Place {
  window?: AppWindow;
  /** Settles when the window can be filled. */
  ready?: Promise<AppWindow>;
}

/**
 * At most one window, for the call that rings now. It serves the next one, too, when that comes soon: somebody may ring and
 * hang up ten times a second. It leaves the keyboard where it is: a key must not answer unread.
 */
export class CallRequestWindow {
  private ringing?: CallRequest;
  private place?: Place;
  private lingering?: NodeJS.Timeout;

  async open(request: CallRequest): Promise<void> {
    clearTimeout(this.lingering);
    this.ringing = request;
    this.place ??= {};
    this.place.ready ??= this.build(this.place);
    try {
      const window = await this.place.ready;
      // The caller may have hung up meanwhile, and ring again.
      if (this.ringing === request) await fill(window, request);
      if (this.ringing !== request) return;
      window.showAside();
      tellPage(true);
    } catch (error) {
      if (this.ringing !== request) return;
      this.close();
      tellPage(false);
      throw error;
    }
  }

  private async build(place: Place): Promise<AppWindow> {
    const window = await buildCentredWindow(
      { width: 376, height: 310 },
      {
        bridge: Bridge.CallRequest,
        backgroundColor: '#FFFFFF',
        frame: false,
        alwaysOnTop: true,
        movable: false,
        minimizable: false,
        maximizable: false,
      },
    );
    place.window = window;
    window.once('closed', () => {
      if (this.place !== place) return;
      const { ringing } = this;
      this.close();
      // Closed without an answer: the call rings on.
      if (ringing) tellPage(false);
    });
    if (this.place === place) await loadPage(window, pageUrl(Window.CallRequest));
    else window.destroy();
    return window;
  }

  /** A window that is still being filled shows itself when it is. */
  showAgain(): void {
    const { window } = this.place ?? {};
    if (this.ringing && window?.state.isVisible) window.showAside();
  }

  /** A click that was meant for another call says nothing about this one. */
  isShownIn(contents: Contents, confId: CallRequest['confId']): boolean {
    return this.ringing?.confId === confId && this.place?.window?.contents === contents;
  }

  /** The call rings no longer. */
  end(): void {
    this.ringing = undefined;
    this.place?.window?.contents.call(takeNoPress).catch(() => {});
    clearTimeout(this.lingering);
    this.lingering = setTimeout(() => this.close(), LINGER_MS);
  }

  close(): void {
    const { place } = this;
    this.ringing = undefined;
    this.place = undefined;
    place?.window?.destroy();
  }
}
