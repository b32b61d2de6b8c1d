import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { projectFolder } from './paths';

/** Runs a command of an installed package in this terminal, and tells whether it succeeded. */
export function runTool(name: string, args: string[]): boolean {
  const tool = join(projectFolder, 'node_modules/.bin', name);
  return spawnSync(tool, args, { stdio: 'inherit', shell: process.platform === 'win32' }).status === 0;
}
