/*
 * Starts the desktop application on a Chromium runtime and, when a parent process is connected to
 * it, reports the successful start and reloads the main window on request.
 */
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { createChromiumRuntime } from '../runtime/chromium';
import { runHostProcess } from './runHostProcess';
import { TYPES } from './shell/container';
import { reloadMessenger } from './shell/windows/messengerPage';
import { Supervision } from './supervision';

const tell = (message: string) => void (process.connected && process.send?.(message));

const runtime = createChromiumRuntime({
  appFolder: dirname(fileURLToPath(import.meta.url)),
  appDataFolder: process.env.NERLO_APP_DATA || undefined,
  relaunch: process.connected ? () => tell(Supervision.relaunch) : undefined,
});

void runHostProcess(runtime).then((container) => {
  // No container means that the start failed and was logged, so the parent gets no started
  // message.
  if (!container) return;
  tell(Supervision.started);
  process.on('message', (message) => {
    if (message === Supervision.reload) reloadMessenger(container.get(TYPES.ApplicationStateService).getMainWindow());
  });
});
