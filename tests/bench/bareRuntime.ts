/*
 * Builds a host with nothing but the runtime into a folder of its own, and runs it as a child
 * process to be measured. `buildBareHost` must come before `startBare`, which forks the built
 * `main.js`. Both sides talk through the channel of `fork`: the child reports its window, answers
 * messages with its CPU time, and quits when the channel closes.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildConstants } from '../../scripts/build/buildConstants';
import { baseConfig, buildHost } from '../../scripts/build/bundles';
import { outFolder, projectFolder } from '../../scripts/paths';

const bareFolder = join(outFolder, 'bare');

/** A process that is showing its window. */
export interface Shown {
  pid: number;
  cpuUsage(): Promise<NodeJS.CpuUsage>;
  quit(): Promise<unknown>;
}

export async function buildBareHost(): Promise<void> {
  rmSync(bareFolder, { recursive: true, force: true });
  mkdirSync(join(bareFolder, 'pages'), { recursive: true });
  // Lets the built host find its packages from its own folder. The kind "junction" matters on
  // Windows only, where it needs no special rights.
  symlinkSync(join(projectFolder, 'node_modules'), join(bareFolder, 'node_modules'), 'junction');
  writeFileSync(join(bareFolder, 'pages/empty.html'), '<!doctype html><body style="background: gray">');
  writeFileSync(join(bareFolder, 'package.json'), '{"type":"module"}');
  await buildHost('tests/bench/bareHost.ts', join(bareFolder, 'main.js'), baseConfig('host', buildConstants('local')));
}

export async function startBare(appDataFolder: string, display: string): Promise<Shown> {
  const env = { ...process.env, DISPLAY: display };
  const child = fork(join(bareFolder, 'main.js'), [appDataFolder], { env, execArgv: [] });
  // A child that ends early sends no message. Its exit code then wins the race, is not "shown",
  // and leads to the error instead of an endless wait.
  const [isShown] = await Promise.race([once(child, 'message'), once(child, 'exit')]);
  if (isShown !== 'shown') throw new Error('The bare runtime did not start');
  return {
    pid: child.pid as number,
    async cpuUsage() {
      child.send('cpu');
      // Takes the next message, whichever call it answers, so one call must end before another
      // begins.
      return (await once(child, 'message'))[0];
    },
    quit() {
      child.disconnect();
      return once(child, 'exit');
    },
  };
}
