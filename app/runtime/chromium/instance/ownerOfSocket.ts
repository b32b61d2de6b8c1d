import { readdirSync, readFileSync, readlinkSync, statSync } from 'node:fs';
import { join } from 'node:path';

const LISTENS = '00010000';

/** Processes end and close their files while one reads. */
function unlessGone<Value>(read: () => Value, otherwise: Value): Value {
  try {
    return read();
  } catch {
    return otherwise;
  }
}

function holds(pid: string, socket: string): boolean {
  const folder = `/proc/${pid}/fd`;
  const files = unlessGone(() => readdirSync(folder), []);
  return files.some((name) => unlessGone(() => readlinkSync(join(folder, name)), '') === socket);
}

function isOwn(pid: string): boolean {
  return statSync(`/proc/${pid}`, { throwIfNoEntry: false })?.uid === process.getuid?.();
}

/**
 * Who listens on a name without a file, which any user of the machine can take. Only the system's own lists tell it for
 * certain: whoever answers could pass on what another has said. Linux alone has them.
 */
export function ownerOfSocket(name: string): 'user' | 'stranger' | 'nobody' {
  const lines = readFileSync('/proc/net/unix', 'utf8').split('\n');
  const line = lines
    .map((text) => text.split(/\s+/))
    .find(([, , , flags, , , , path]) => {
      return flags === LISTENS && path?.replace(/@+$/, '') === `@${name}`;
    });
  if (!line) return 'nobody';
  const processes = readdirSync('/proc').filter((pid) => /^\d+$/.test(pid) && isOwn(pid));
  return processes.some((pid) => holds(pid, `socket:[${line[6]}]`)) ? 'user' : 'stranger';
}
