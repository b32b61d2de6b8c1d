import type { AppWindow, Sender } from '../../../runtime/api';
import { Bridge, IpcCaptureEvent } from '../../../shared/channels';
import { createDeferred } from '../../../shared/createDeferred';
import { CaptureCommandName, Window } from '../../../shared/records';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { buildCentredWindow, FIXED_PANEL } from './buildWindow';
import type { PageFilling } from './loadPage';
import { showFilledWindow } from './showFilledWindow';

function pickerFilling(): PageFilling {
  const { t } = container.get(TYPES.I18n).i18n;
  const canShareSound = container.get(TYPES.PlatformTarget) === 'win32';
  return {
    title: t('select_window'),
    texts: {
      demonstrate_title: t('screen_demonstration'),
      source_title: t('source'),
      'share-button': t('demonstrate'),
      'cancel-button': t('cancel'),
      ...(canShareSound && { 'checkbox-label': `${t('enable-demo-sound')}:` }),
    },
    removedIds: canShareSound ? [] : ['checkbox-holder'],
  };
}

async function reportFailure(parent: AppWindow, picker: AppWindow, error: unknown): Promise<void> {
  const { t } = container.get(TYPES.I18n).i18n;
  container.get(TYPES.Logger).error('desktop-capture-error', error);
  picker.destroy();
  await container.get(TYPES.Runtime).dialogs.message({
    parent,
    kind: 'info',
    title: t('screen_demonstration'),
    message: '',
    detail: t('screen_sharing_not_available'),
    buttons: ['Ok'],
  });
}

/** The picker that the conference waits for. Its answer may come after its window has closed. */
let awaited: { window?: AppWindow } | undefined;

/** The screen-source picker. The conference waits for one command, and gets one however the picker ends. */
export const DesktopCaptureWindow = {
  async show(parent: AppWindow): Promise<void> {
    this.withdraw();
    const picking: typeof awaited = {};
    awaited = picking;
    const channels = container.get(TYPES.Channels);
    const picker = await buildCentredWindow(
      { width: 568, height: 450 },
      { ...FIXED_PANEL, parent, bridge: Bridge.DesktopCapture, movable: false },
    );
    // The call may have ended while the window was being built.
    if (awaited !== picking) return picker.destroy();
    picking.window = picker;
    const isPicker = (from: Sender) => from.contents === picker.contents;
    const listed = createDeferred();
    let hasAnswered = false;
    const listeners = [
      channels.on(IpcCaptureEvent.pickerReady, (from) => isPicker(from) && listed.resolve()),
      channels.on(IpcCaptureEvent.pickerError, (from, error) => isPicker(from) && reportFailure(parent, picker, error)),
      channels.on(IpcCaptureEvent.toMain, (from) => {
        hasAnswered ||= isPicker(from);
      }),
      // Nobody would know what the question is about.
      parent.on('hide', () => picker.close()),
    ];
    picker.once('closed', () => {
      for (const off of listeners) off();
      listed.resolve();
      if (hasAnswered || awaited !== picking) return;
      sendToPage(parent.contents, IpcCaptureEvent.capture, { command: CaptureCommandName.CancelShare });
    });
    await showFilledWindow(picker, Window.DesktopCapture, () => listed.then(pickerFilling));
  },

  /** The call is over, or its page is gone. Whatever is chosen in the last moment counts for nothing. */
  withdraw(): void {
    const picker = awaited?.window;
    awaited = undefined;
    picker?.destroy();
  },

  isWithdrawn({ bridge, contents }: Sender): boolean {
    return bridge === Bridge.DesktopCapture && contents !== awaited?.window?.contents;
  },
};
