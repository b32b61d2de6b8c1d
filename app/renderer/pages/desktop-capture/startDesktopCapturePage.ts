/*
 * Lets the user pick a screen or window to share and tells the host the outcome. The sources are
 * fetched first and fill the list, and after that the page reports that it is ready. Sharing and
 * cancelling both leave through `finish`, which sends one command and closes the window. A failure
 * while starting sends the cancel command, followed by the error itself.
 */
import { IpcCaptureEvent } from '../../../shared/channels/names';
import { type CaptureCommand, CaptureCommandName, type CaptureSourceRecord } from '../../../shared/records/calls';
import { bridgeMember, translate } from '../common/bridge';
import { closeOnClickOrEscape, find } from '../common/dom';

const THUMBNAIL_SIZE = { width: 500, height: 500 };

/** Remote control works on Windows only, and there on the primary display. */
function nameOf(source: CaptureSourceRecord): string {
  if (bridgeMember('process').platform !== 'win32') return source.name;
  // With a primary display of id 8, a source whose `display_id` is '8' gets the suffix. Without a
  // known display the comparison is with 'undefined', so a window's empty `display_id` does not
  // match.
  const isPrimary =
    source.id === 'screen:0:0' || source.display_id === String(bridgeMember('screen').getPrimaryDisplay()?.id);
  return isPrimary ? `${source.name} (${translate('remote-control-screen-supported-by-remote-control')})` : source.name;
}

function finish(command: CaptureCommand): void {
  // Sent before closing, since the page's script ends with its window.
  bridgeMember('ipc').send(IpcCaptureEvent.toMain, command);
  window.close();
}

function offer(sources: CaptureSourceRecord[]): void {
  const list = find<HTMLSelectElement>('#source-list');
  for (const source of sources)
    list.add(Object.assign(new Option(nameOf(source), source.id), { className: 'ui-menu-item' }));

  // A source may come without a picture.
  const preview = find<HTMLImageElement>('#captureSourcePreview');
  // Hidden and not removed, so that the next source with a picture can show it again.
  preview.addEventListener('error', () => preview.toggleAttribute('hidden', true));
  preview.addEventListener('load', () => preview.toggleAttribute('hidden', false));

  const showChoice = () => {
    find('#windowSource').dataset.selected = list.value;
    // With nothing selected the index is -1, and the preview gets an empty address.
    preview.src = sources[list.selectedIndex]?.thumbnailDataUrl ?? '';
  };
  // Called once by hand, because filling the list fires no `change` event.
  showChoice();
  list.addEventListener('change', showChoice);
  // Escape in the open list closes the list, not the window.
  list.addEventListener('keydown', (event) => list.matches(':open') && event.stopPropagation());

  // Without this callback the helper would just close the window, and the host would not hear of
  // the cancel.
  closeOnClickOrEscape(find('#cancel-button'), () => finish({ command: CaptureCommandName.CancelShare }));
  find('#share-button').addEventListener('click', () => {
    // The host removes the switch where sound cannot be shared.
    const isSoundEnabled = document.querySelector<HTMLInputElement>('#checkbox')?.checked ?? false;
    finish({ command: CaptureCommandName.StartShare, captureId: list.value, isSoundEnabled });
  });
}

export async function startDesktopCapturePage(): Promise<void> {
  const ipc = bridgeMember('ipc');
  try {
    const sources = await bridgeMember('captureSources').getSources({
      types: ['window', 'screen'],
      thumbnailSize: THUMBNAIL_SIZE,
    });
    if (sources.length === 0) throw new Error('There is no screen or window to share');
    offer(sources);
    ipc.send(IpcCaptureEvent.pickerReady);
  } catch (error) {
    ipc.send(IpcCaptureEvent.toMain, { command: CaptureCommandName.CancelShare });
    ipc.send(IpcCaptureEvent.pickerError, error);
  }
}
