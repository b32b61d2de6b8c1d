import { readdirSync, readFileSync } from 'node:fs';

/** The living processes whose command line holds the text, such as a user-data folder. Linux only. */
export function processesNaming(text: string): number[] {
  return readdirSync('/proc')
    .map(Number)
    .filter((pid) => {
      try {
        return pid > 0 && readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(text);
      } catch {
        return false;
      }
    });
}
