import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { projectFolder } from './paths';

export const toolFile = (name: string) => join(projectFolder, 'node_modules/.bin', name);

/** Runs a command of an installed package in this terminal, and tells whether it succeeded. */
export function runTool(name: string, args: string[]): boolean {
  return spawnSync(toolFile(name), args, { stdio: 'inherit', shell: process.platform === 'win32' }).status === 0;
}
