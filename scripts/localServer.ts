import type { LocalServer } from '../local-server';
import { packagesFolder } from './paths';
import { findPortProblem, isPortFree, LOCAL_SERVER_PORT, serverFolder, serverMark } from './setup/localPort.mjs';

/** False when another command of this copy already runs the local server. Fails when a stranger has its port. */
export async function needsLocalServer(): Promise<boolean> {
  // Asked anew: setting up may have taken minutes.
  const problem = await findPortProblem();
  if (problem) throw new Error(problem);
  if (await isPortFree()) return true;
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
    mark: serverMark,
    updatesFolder: packagesFolder,
    isDemo: true,
    onMail: ({ to, code }) => console.log(`The one-time code for ${to} is ${code}.`),
  });
  const [{ organization, login, password }] = server.accounts;
  console.log(`The local server listens on ${server.address}. Sign in with:`);
  console.log(`  organisation  ${organization}\n  login         ${login}\n  password      ${password}`);
  return server;
}
