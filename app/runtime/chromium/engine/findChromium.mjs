// Plain JavaScript: the project's commands ask it before any package is installed.
import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const PROGRAM_NAMES = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'chrome.exe'];

function usualPlaces(/** @type {NodeJS.ProcessEnv} */ env) {
  if (process.platform === 'darwin') {
    return ['Chromium', 'Google Chrome'].map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`);
  }
  return [env.LOCALAPPDATA, env.PROGRAMFILES].flatMap((root) =>
    root ? ['Chromium', 'Google/Chrome'].map((name) => join(root, name, 'Application/chrome.exe')) : [],
  );
}

function isProgram(/** @type {string} */ path) {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}

/**
 * The browser to drive: the one that `NERLO_CHROMIUM` names and then no other, else the first one installed.
 * @returns {string | undefined}
 */
export function findChromium(env = process.env) {
  if (env.NERLO_CHROMIUM) return [env.NERLO_CHROMIUM].find(isProgram);
  const folders = (env.PATH ?? '').split(delimiter).filter(Boolean);
  const onPath = PROGRAM_NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...onPath, ...usualPlaces(env)].find(isProgram);
}
