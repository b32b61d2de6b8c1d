import type { AppWindow, Contents } from '../../../runtime/api';
import { Bridge, IpcConferenceEvent } from '../../../shared/channels';
import { type CallRequest, type ConferenceData, Window } from '../../../shared/records';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { buildCentredWindow } from './buildWindow';
import { showFilledWindow } from './showFilledWindow';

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

/** At most one window, for the call that rings now. It leaves the keyboard where it is: a key must not answer unread. */
export class CallRequestWindow {
  private ringing?: { window?: AppWindow };

  async open(request: CallRequest): Promise<void> {
    this.close();
    const call: { window?: AppWindow } = {};
    this.ringing = call;
    try {
      await this.show(request, call);
      if (call.window?.state.isVisible) tellPage(true);
    } catch (error) {
      if (this.ringing === call) tellPage(false);
      throw error;
    }
  }

  private async show(request: CallRequest, call: { window?: AppWindow }): Promise<void> {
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
    // The caller may have hung up while the window was being built.
    if (this.ringing !== call) return window.destroy();
    call.window = window;
    window.once('closed', () => {
      if (this.ringing !== call) return;
      // It has crashed, could not be filled, or was closed without an answer: the call rings on.
      this.ringing = undefined;
      tellPage(false);
    });
    window.contents.on('loaded', () =>
      sendToPage(window.contents, IpcConferenceEvent.setConferenceData, conferenceDataOf(request)),
    );
    const { t } = container.get(TYPES.I18n).i18n;
    const filling = () => ({
      title: t('app-full-name'),
      texts: { incoming_call_title: t('incoming_call'), participants_title: request.confUsersCount ?? '' },
    });
    await showFilledWindow(window, Window.CallRequest, filling, () => window.showAside());
  }

  /** A window that is still being filled shows itself when it is. */
  showAgain(): void {
    if (this.ringing?.window?.state.isVisible) this.ringing.window.showAside();
  }

  /** A click in the window of the call before says nothing about this one. */
  isShownIn(contents: Contents): boolean {
    return this.ringing?.window?.contents === contents;
  }

  close(): void {
    const { ringing } = this;
    this.ringing = undefined;
    ringing?.window?.destroy();
  }
}
