import { mkdtempSync } from 'node:fs';
import { join } from 'node:path';
import type { RunningApp } from './RunningApp';

/** Answers every question about where to save with one new folder, and returns it. */
export async function saveWithoutAsking(app: RunningApp): Promise<string> {
  const folder = mkdtempSync(join(app.appDataFolder, 'saved-'));
  await app.inHost(({ desktop }, into) => {
    desktop.dialogs.script.saveFile = ({ defaultPath = '' }) => defaultPath.replace(/.*\//, `${into}/`);
    desktop.dialogs.script.chooseFolder = () => into;
  }, folder);
  return folder;
}
