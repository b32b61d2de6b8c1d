// A host in a process of its own, for the tests that end one by force. It says on its output how far it has come.
import { join } from 'node:path';
import { createChromiumRuntime } from '../chromium';

const folder = process.env.TRIAL_FOLDER ?? '';
const { app, windows } = createChromiumRuntime({
  appFolder: join(folder, 'app'),
  appDataFolder: join(folder, 'data'),
  headless: true,
  loopbackOnly: true,
});
app.on('shutdown', () => console.log('shutdown'));
if (!(await app.takeSingleInstance())) {
  if (app.otherComputer) console.log(`runs on ${app.otherComputer.name}`);
  await app.quit();
}
console.log('starting');
await app.start();
console.log('started');
const { contents } = await windows.create();
await contents.load(app.pageUrl('index.html'));
await contents.call(() => localStorage.setItem('draft', 'See you at ten'));
console.log('written');
