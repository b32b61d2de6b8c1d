import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { projectFolder } from './paths';

/** Runs a command of an installed package in this terminal, and tells whether it succeeded. */
export async function runTool(name: string, args: string[]): Promise<boolean> {
  const tool = join(projectFolder, 'node_modules/.bin', name);
  const [code] = await once(spawn(tool, args, { stdio: 'inherit', shell: process.platform === 'win32' }), 'close');
  return code === 0;
}
