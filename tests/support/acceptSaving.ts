import { mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { RunningApp } from './RunningApp';

/** From now on the user saves everything under the proposed name. Gives a look into the folder. */
export async function acceptSaving(app: RunningApp) {
  const folder = mkdtempSync(join(app.appDataFolder, 'saved-'));
  await app.inHost(({ desktop }, into) => {
    desktop.dialogs.script.saveFile = ({ defaultPath = '' }) => defaultPath.replace(/.*\//, `${into}/`);
  }, folder);
  return () => Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(join(folder, name), 'utf8')]));
}
