import { readFileSync } from 'node:fs';

const MS_PER_TICK = 10;

/** What these processes hold. A page of memory that several of them share counts once. Linux only. */
export function memoryMb(pids: number[]): number {
  const kilobytesOf = (pid: number) =>
    Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8'))?.[1]);
  return pids.reduce((sum, pid) => sum + kilobytesOf(pid), 0) / 1024;
}

/** The processor time that these processes have used since they began. Linux only. */
export function processorMs(pids: number[]): number {
  const ticksOf = (pid: number) => {
    // The program's name comes first, and may hold anything but its closing bracket.
    const fields = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? [];
    return Number(fields[11]) + Number(fields[12]);
  };
  return pids.reduce((sum, pid) => sum + ticksOf(pid), 0) * MS_PER_TICK;
}
