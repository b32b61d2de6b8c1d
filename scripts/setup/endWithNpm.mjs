import { readFileSync } from 'node:fs';

const LOOK_EVERY_MS = 500;

/** The parent of the shell that npm put between itself and this process, where there is one and the system tells. */
function parentOfShell() {
  try {
    if (readFileSync(`/proc/${process.ppid}/cmdline`, 'utf8').split('\0')[1] !== '-c') return undefined;
    return /^PPid:\s*(\d+)/m.exec(readFileSync(`/proc/${process.ppid}/status`, 'utf8'))?.[1];
  } catch {
    return undefined;
  }
}

/** A signal to npm stops at that shell, and a command that runs until it is told otherwise would stay behind unseen. */
export function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return;
  const ancestors = () => `${process.ppid} ${parentOfShell()}`;
  const atFirst = ancestors();
  const timer = setInterval(() => {
    if (ancestors() === atFirst) return;
    clearInterval(timer);
    process.kill(process.pid, 'SIGTERM');
  }, LOOK_EVERY_MS).unref();
}
