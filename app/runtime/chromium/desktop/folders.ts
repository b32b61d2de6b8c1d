/*
 * Finds the user's folders for application data and downloads from the platform, the environment
 * and the desktop's settings.
 */
import { readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

export function appDataFolder(): string {
  if (process.platform === 'win32') return process.env.APPDATA ?? join(homedir(), 'AppData', 'Roaming');
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support');
  // `||` also passes over a variable that is set but empty.
  return process.env.XDG_CONFIG_HOME || join(homedir(), '.config');
}

/** Linux desktops name it in the user's language. */
export function downloadsFolder(): string {
  try {
    const named = /^XDG_DOWNLOAD_DIR="(.+)"/m.exec(readFileSync(join(appDataFolder(), 'user-dirs.dirs'), 'utf8'))?.[1];
    // The entry may read `$HOME/Descargas`, which no shell expands here.
    if (named) return named.replace('$HOME', homedir());
  } catch {
    // No such file on other systems.
  }
  return join(homedir(), 'Downloads');
}
