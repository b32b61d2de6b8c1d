import { once } from 'node:events';
import { createServer } from 'node:net';
import { join } from 'node:path';
import type { LocalServer } from '../local-server';
import { LOCAL_SERVER_PORT } from './build/buildConstants';
import { localFolder, packagesFolder } from './paths';

export const serverFolder = join(localFolder, 'server');

/** False when another command of this project already runs the local server. Fails when a stranger has its port. */
export async function needsLocalServer(): Promise<boolean> {
  if (!(Number.isInteger(LOCAL_SERVER_PORT) && LOCAL_SERVER_PORT > 0 && LOCAL_SERVER_PORT < 65_536)) {
    throw new Error('NERLO_PORT must be a number from 1 to 65535.');
  }
  if (await isPortFree()) return true;
  if (!(await isMessagingServer())) {
    throw new Error(`Another program listens on port ${LOCAL_SERVER_PORT}: end it, or choose a port with NERLO_PORT.`);
  }
  console.log('The local server is running already; the command that started it printed the account.');
  return false;
}

/** Starts the local server where the application looks for it, and tells how to sign in. */
export async function serveLocally(): Promise<LocalServer> {
  // Loaded only now, so that a host can be started first: loading takes a fifth of a second.
  const { startLocalServer } = await import('../local-server');
  const server = await startLocalServer({
    port: LOCAL_SERVER_PORT,
    folder: serverFolder,
    updatesFolder: packagesFolder,
    isDemo: true,
    onMail: ({ to, code }) => console.log(`The one-time code for ${to} is ${code}.`),
  });
  const [{ organization, login, password }] = server.accounts;
  console.log(`The local server listens on ${server.address}. Sign in with:`);
  console.log(`  organisation  ${organization}\n  login         ${login}\n  password      ${password}`);
  return server;
}

async function isPortFree(): Promise<boolean> {
  const trial = createServer().listen(LOCAL_SERVER_PORT, '127.0.0.1');
  try {
    await once(trial, 'listening');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return false;
    throw error;
  }
  await once(trial.close(), 'close');
  return true;
}

async function isMessagingServer(): Promise<boolean> {
  // A timer of our own keeps the process alive: `fetch` may wait for ever on a program that hangs up at once.
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), 2000);
  try {
    const answer = await fetch(`http://127.0.0.1:${LOCAL_SERVER_PORT}/api/v2/test`, { signal: patience.signal });
    return (await answer.json()).code === 1;
  } catch {
    return false;
  } finally {
    clearTimeout(timer);
  }
}
