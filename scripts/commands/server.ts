import { endWithNpm } from '../endWithNpm';
import { serveLocally } from '../localServer';

export default async function server(): Promise<void> {
  endWithNpm();
  const running = await serveLocally();
  if (!running) return;
  console.log('Everybody has that password:');
  for (const { login, name } of running.accounts) console.log(`  ${login.padEnd(14)}${name}`);
  console.log('Ctrl+C ends the server.');
}
