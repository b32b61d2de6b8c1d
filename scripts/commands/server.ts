/*
 * Starts the local server, on request with emptied state or a large account, and lists the
 * accounts to sign in with.
 */
import { rmSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { needsLocalServer, serveLocally } from '../localServer';
import { serverFolder } from '../setup/localPort.mjs';

export default async function server(args: string[]): Promise<void> {
  const { reset, large } = parseArgs({
    args,
    options: { reset: { type: 'boolean' }, large: { type: 'boolean' } },
  }).values;
  // With no server needed, a plain call ends quietly, but options that could not take effect are
  // an error.
  if (!(await needsLocalServer())) {
    if (reset || large) throw new Error('Nothing was changed: end that server first.');
    return;
  }
  // Must come before the server starts, which would otherwise lose its folder while running.
  if (reset) rmSync(serverFolder, { recursive: true, force: true });
  const running = await serveLocally();
  if (large) running.knobs.addLargeAccount();
  console.log('Everybody has that password:');
  for (const { login, name } of running.accounts) console.log(`  ${login.padEnd(14)}${name}`);
  console.log('Ctrl+C ends the server.');
}
