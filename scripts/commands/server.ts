import { endWithNpm } from '../endWithNpm';
import { needsLocalServer, serveLocally } from '../localServer';

export default async function server(): Promise<void> {
  endWithNpm();
  if (!(await needsLocalServer())) return;
  const running = await serveLocally();
  console.log('Everybody has that password:');
  for (const { login, name } of running.accounts) console.log(`  ${login.padEnd(14)}${name}`);
  console.log('Ctrl+C ends the server.');
}
