import { join } from 'node:path';
import { writeWhole } from '../../common/writeWhole';

const QUIET_EXTENSION = {
  'manifest.json': JSON.stringify({
    manifest_version: 3,
    name: 'Quiet downloads',
    version: '1',
    permissions: ['downloads', 'downloads.ui'],
    background: { service_worker: 'worker.js' },
  }),
  // The browser has refused it once, and then a download would be announced across the page.
  'worker.js':
    'const hush = () => chrome.downloads.setUiOptions({ enabled: false }).catch(() => setTimeout(hush, 1000)); hush();',
};

export function quietFolderOf(folder: string): string {
  return join(folder, 'quiet-downloads');
}

export function writeQuietExtension(folder: string): void {
  for (const [name, text] of Object.entries(QUIET_EXTENSION)) writeWhole(join(quietFolderOf(folder), name), text);
}

/** Only an extension can keep the browser from writing across the page what it saves. No other may see a page. */
export function quietSwitches(folder: string): string[] {
  const path = quietFolderOf(folder);
  // The browser splits the list at commas.
  if (path.includes(',')) return ['--disable-extensions'];
  return [`--disable-extensions-except=${path}`, '--enable-unsafe-extension-debugging'];
}
