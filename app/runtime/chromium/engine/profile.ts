import {
  copyFileSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { writeWhole } from '../../common/writeWhole';

const LEFTOVER_WAIT_MS = 5000;
const LANGUAGES_FILE = 'spell-check-languages.json';

function readJson<Value>(path: string, otherwise: Value): Value {
  try {
    return JSON.parse(readFileSync(path, 'utf8')) ?? otherwise;
  } catch {
    return otherwise;
  }
}

export function cacheFolderOf(folder: string): string {
  return join(folder, 'cache');
}

/** The browser reads them only when it starts, so they hold from the next start on. */
export function keepSpellCheckLanguages(folder: string, languages: string[]): void {
  const path = join(folder, LANGUAGES_FILE);
  if (String(readJson(path, [])) !== String(languages)) writeWhole(path, JSON.stringify(languages));
}

/** Takes out of the browser whatever would show through the application: its frame, its offers, its bubbles. */
export function writePreferences(folder: string): void {
  const path = join(folder, 'Default', 'Preferences');
  const stored = readJson<Record<string, object>>(path, {});
  const languages = readJson<string[]>(join(folder, LANGUAGES_FILE), []);
  const preferences = {
    ...stored,
    // Each window would leave its place here for good.
    browser: { ...stored.browser, custom_chrome_frame: false, app_window_placement: {} },
    profile: {
      ...stored.profile,
      // Without mode 0 cross-site cookies are dropped.
      cookie_controls_mode: 0,
      // By itself the browser asks its maker, at each sign-in, whether the password has been stolen somewhere.
      password_manager_leak_detection: false,
      exit_type: 'Normal',
      // Here the browser keeps the certificates that it was taught. Only the host's judge may remember those.
      content_settings: undefined,
    },
    credentials_enable_service: false,
    autofill: { profile_enabled: false, credit_card_enabled: false },
    translate: { enabled: false },
    alternate_error_pages: { enabled: false },
    safebrowsing: { enabled: false },
    ...(languages.length > 0 && { spellcheck: { dictionaries: languages } }),
  };
  writeWhole(path, JSON.stringify(preferences));
}

/**
 * The browser keeps figures of its use in a file that it writes as memory. Where the disk or a quota refuses a page of that,
 * the whole browser ends at once. A file in the place of the folder leaves them in memory; no switch does.
 */
export function keepFiguresInMemory(folder: string): void {
  const path = join(folder, 'BrowserMetrics');
  rmSync(path, { recursive: true, force: true });
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    writeFileSync(path, '');
  } catch {
    // Where no file can be made the browser makes none either.
  }
}

/**
 * The browser would write down for good, in plain text, what the host has fetched from where. No switch turns that off; a
 * folder in the place of the file does.
 */
export function keepNoHistory(folder: string): void {
  const path = join(folder, 'Default', 'History');
  rmSync(path, { recursive: true, force: true });
  mkdirSync(path, { recursive: true, mode: 0o700 });
}

function leftoverBrowser(folder: string): number | undefined {
  try {
    const pid = Number(readlinkSync(join(folder, 'SingletonLock')).split('-').pop());
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(`--user-data-dir=${folder}`) ? pid : undefined;
  } catch {
    return undefined;
  }
}

/** The browser of a killed host needs a moment to save and go; a new one would hand its work to it and end. */
export async function awaitFreeProfile(folder: string): Promise<void> {
  const deadline = Date.now() + LEFTOVER_WAIT_MS;
  while (leftoverBrowser(folder) && Date.now() < deadline) await pause(25);
  const stuck = leftoverBrowser(folder);
  if (stuck) process.kill(stuck, 'SIGKILL');
  // A lock from before the machine was renamed would count as another computer's.
  for (const name of ['SingletonLock', 'SingletonSocket', 'DevToolsActivePort']) {
    rmSync(join(folder, name), { force: true });
  }
}

/**
 * A network folder keeps the locks of a computer that has vanished, for minutes or until it is back. A browser that meets them
 * shows empty page storage and forgets whatever is written. Locks lie on a file, not on its copy, and what such a computer
 * still writes when it wakes goes to the old file, too.
 */
export function leaveLocksBehind(folder: string): void {
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory() && path !== cacheFolderOf(folder)) leaveLocksBehind(path);
    if (!entry.isFile()) continue;
    const copy = `${path}.copy`;
    try {
      copyFileSync(path, copy);
      renameSync(copy, path);
    } catch {
      rmSync(copy, { force: true });
    }
  }
}
