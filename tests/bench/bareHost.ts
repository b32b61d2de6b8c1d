// The base line of the host's figures: the runtime alone, showing one empty page.
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { createChromiumRuntime } from '../../app/runtime/chromium';

const folder = dirname(fileURLToPath(import.meta.url));
const { app, windows } = createChromiumRuntime({
  appFolder: folder,
  appDataFolder: process.argv[2],
  // As the measured host has it.
  browserSwitches: ['--remote-debugging-port=0'],
});

async function showEmptyPage(): Promise<void> {
  await app.takeSingleInstance();
  await app.start();
  const window = await windows.create({ frame: false, bounds: { width: 1024, height: 768 } });
  window.once('readyToShow', () => {
    window.show();
    process.send?.('shown');
  });
  await window.contents.load(app.pageUrl('empty.html'));
}

process.on('message', () => process.send?.(process.cpuUsage()));
process.on('disconnect', () => void app.quit());
void showEmptyPage();
