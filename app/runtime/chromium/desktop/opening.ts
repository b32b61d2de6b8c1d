import { startProgram } from './startProgram';

const OPENERS: Record<string, string> = { darwin: 'open', win32: 'explorer.exe' };

/** No shell is involved. */
export async function openWithSystem(target: string, opener = OPENERS[process.platform] ?? 'xdg-open'): Promise<void> {
  if (await startProgram(opener, [target])) return;
  throw new Error(`The system has no program to open this with (${opener} failed)`);
}
