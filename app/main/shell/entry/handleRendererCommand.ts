import type { AppWindow } from '../../../runtime/api';
import { IpcCaptureEvent } from '../../../shared/channels';
import { type CaptureCommand, CaptureCommandName } from '../../../shared/records';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { DesktopCaptureWindow } from '../windows/DesktopCaptureWindow';

/** The steps of choosing a screen to share. The conference waits for an answer, so every failure is a "cancel". */
export async function handleRendererCommand(command: CaptureCommand): Promise<void> {
  const logger = container.get(TYPES.Logger);
  logger.debug(`new command to render: ${command.command}`);
  const mainWindow = container.get(TYPES.ApplicationStateService).findMainWindow();
  if (!mainWindow) return;
  try {
    if (command.command === CaptureCommandName.RenderStartShare) await DesktopCaptureWindow.show(mainWindow);
    else if (command.command === CaptureCommandName.StartShare) await startShare(mainWindow, command);
    else if (command.command === CaptureCommandName.CancelShare) cancelShare(mainWindow);
    else logger.warn(`Unknown command: ${command.command}`);
  } catch (error) {
    logger.error(error instanceof Error ? error.message : error);
    cancelShare(mainWindow);
  }
}

async function startShare({ contents }: AppWindow, command: CaptureCommand): Promise<void> {
  container.get(TYPES.Logger).info(`start-share args: ${JSON.stringify(command)}`);
  const sources = await container
    .get(TYPES.Runtime)
    .capture.sources({ types: ['screen', 'window'], thumbnailSize: { width: 0, height: 0 } });
  const source = sources.find(({ id }) => id === command.captureId);
  if (!source) throw new Error(`Source with id=${command.captureId} not found`);
  await contents.session.shareScreen(contents, source, { withSound: command.isSoundEnabled === true });
  sendToPage(contents, IpcCaptureEvent.capture, command);
}

function cancelShare({ contents }: AppWindow): void {
  sendToPage(contents, IpcCaptureEvent.capture, { command: CaptureCommandName.CancelShare });
}
