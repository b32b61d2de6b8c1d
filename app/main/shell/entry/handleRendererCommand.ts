/*
 * Carries out the commands for sharing a screen: opens or withdraws the chooser, or passes the
 * choice on to the main window's page. Each command leads to one step, and an exception from a
 * step ends in the same cancel that a command can ask for. An answer to a request that has been
 * withdrawn meanwhile is dropped, so it can't be taken for the answer to a later one.
 */
import type { AppWindow, Sender } from '../../../runtime/api';
import { IpcCaptureEvent } from '../../../shared/channels';
import { type CaptureCommand, CaptureCommandName } from '../../../shared/records';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { DesktopCaptureWindow } from '../windows/DesktopCaptureWindow';

/** The steps of choosing a screen to share. The conference waits for an answer, so every failure is a "cancel". */
export async function handleRendererCommand(from: Sender, command: CaptureCommand): Promise<void> {
  const logger = container.get(TYPES.Logger);
  logger.debug(`new command to render: ${command.command}`);
  const mainWindow = container.get(TYPES.ApplicationStateService).findMainWindow();
  if (!mainWindow) return;
  const cancel = { command: CaptureCommandName.CancelShare };
  try {
    if (command.command === CaptureCommandName.RenderStartShare) await DesktopCaptureWindow.show(mainWindow);
    else if (command.command === CaptureCommandName.WithdrawShare) DesktopCaptureWindow.withdraw();
    else if (command.command === CaptureCommandName.StartShare) await startShare(from, mainWindow, command);
    else if (command.command === CaptureCommandName.CancelShare) answer(from, mainWindow, cancel);
    else logger.warn(`Unknown command: ${command.command}`);
  } catch (error) {
    logger.error(error instanceof Error ? error.message : error);
    answer(from, mainWindow, cancel);
  }
}

async function startShare(from: Sender, mainWindow: AppWindow, command: CaptureCommand): Promise<void> {
  container.get(TYPES.Logger).info(`start-share args: ${JSON.stringify(command)}`);
  // The sources are listed anew to find the chosen id. The zero thumbnail size is enough, as no
  // picture is used here.
  const sources = await container
    .get(TYPES.Runtime)
    .capture.sources({ types: ['screen', 'window'], thumbnailSize: { width: 0, height: 0 } });
  // Meanwhile the call may have ended, and the next one may have been granted another screen.
  if (DesktopCaptureWindow.isWithdrawn(from)) return;
  const source = sources.find(({ id }) => id === command.captureId);
  // A window may have been closed since it was offered; the throw becomes a cancel in
  // handleRendererCommand.
  if (!source) throw new Error(`Source with id=${command.captureId} not found`);
  const { contents } = mainWindow;
  // Awaited before answering, so the page hears of the choice only after sharing has been set up.
  // A missing isSoundEnabled counts as no sound.
  await contents.session.shareScreen(contents, source, { withSound: command.isSoundEnabled === true });
  answer(from, mainWindow, command);
}

function answer(from: Sender, { contents }: AppWindow, command: CaptureCommand): void {
  if (!DesktopCaptureWindow.isWithdrawn(from)) sendToPage(contents, IpcCaptureEvent.capture, command);
}
