import { spawn } from 'node:child_process';

const OPENERS: Record<string, string> = { darwin: 'open', win32: 'explorer.exe' };
const REFUSAL_LIMIT_MS = 2000;

/** No shell is involved. Some openers stay for as long as the program that they started: only an early end counts. */
export function openWithSystem(target: string, opener = OPENERS[process.platform] ?? 'xdg-open'): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(opener, [target], { detached: true, stdio: 'ignore' });
    const timer = setTimeout(resolve, REFUSAL_LIMIT_MS);
    const end = (hasFailed: boolean) => {
      clearTimeout(timer);
      if (hasFailed) reject(new Error(`The system has no program to open this with (${opener} failed)`));
      else resolve();
    };
    child.on('error', () => end(true));
    // The Windows opener ends with 1 also when all went well.
    child.on('exit', (code) => end(code !== 0 && process.platform !== 'win32'));
    child.unref();
  });
}
