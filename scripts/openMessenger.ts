import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { join, relative } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { BuildKind } from './build/BuildKind';
import { buildApplication } from './build/buildApplication';
import { needsLocalServer, serveLocally } from './localServer';
import { outFolder } from './paths';
import { profileFolder } from './profileOption';
import { SupervisedHost } from './SupervisedHost';
import { hasDisplay } from './setup/prepareMachine.mjs';

const MOST_PICTURES = 20;

interface MessengerOptions {
  /** The command line of the host's first start: a link, for instance. */
  hostArgs?: string[];
  /** Instead of this copy's usual one: another installation, which runs beside it. */
  appDataFolder?: string;
  accompany?(host: SupervisedHost): void;
}

/** Sets up what is missing and runs the messenger beside the local server until it quits; then ends this process. */
export async function openMessenger(
  kind: BuildKind,
  { hostArgs, appDataFolder = process.env.NERLO_APP_DATA || profileFolder(), accompany }: MessengerOptions = {},
): Promise<never> {
  const appFolder = await buildApplication(kind);
  // First: on a new machine its code comes slowly from the disk, and the page would find no server.
  const server = (await needsLocalServer()) ? await serveLocally() : undefined;
  const display = hasDisplay ? undefined : await openVirtualDisplay();

  const environment = {
    ...process.env,
    ...(display && { DISPLAY: display.name }),
    NERLO_APP_DATA: appDataFolder,
  };
  const host = new SupervisedHost(appFolder, environment);
  let hasEnded = false;
  host.once('started', () => {
    console.log('Closing the window only hides it: a second start brings it back. Ctrl+C here quits.');
    if (!display) return;
    savePicture(display).then(
      (file) => hasEnded || console.log(`A picture of the window is in ${relative('.', file)}.`),
      (error) => hasEnded || console.error(`No picture was saved: ${error.message}`),
    );
  });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => host.quit());
  host.start(hostArgs);
  accompany?.(host);

  const [code, signal] = await once(host, 'ended');
  hasEnded = true;
  if (signal) console.error(`The messenger was ended by the signal ${signal}.`);
  await Promise.all([server?.close(), display?.stop()]);
  process.exit(code);
}

async function openVirtualDisplay() {
  console.log('There is no display, so the messenger runs on a virtual one.');
  const { startVirtualDisplay } = await import('../app/runtime/testing/virtualDisplay');
  return startVirtualDisplay({ width: 1280, height: 800 });
}

async function savePicture(display: { savePicture(path: string): Promise<void> }): Promise<string> {
  const file = join(outFolder, 'window.png');
  let earlier = Buffer.alloc(0);
  // The window has only just been asked to show: a loader turns in it, and the sign-in screen fades in.
  for (let pictures = 0; pictures < MOST_PICTURES; pictures++) {
    await pause(1000);
    await display.savePicture(file);
    const picture = await readFile(file);
    if (picture.equals(earlier)) break;
    earlier = picture;
  }
  return file;
}
