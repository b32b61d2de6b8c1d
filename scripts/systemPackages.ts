import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

export function isInstalled(program: string): boolean {
  return (process.env.PATH ?? '').split(delimiter).some((folder) => existsSync(join(folder, program)));
}

/** Installs the Debian packages whose program is missing, where the system lets us; otherwise says what to install. */
export function ensurePrograms(packagesOfProgram: Record<string, string>): void {
  const missing = Object.entries(packagesOfProgram)
    .filter(([program]) => !isInstalled(program))
    .flatMap(([, names]) => names.split(' '));
  if (missing.length === 0) return;

  console.error(`Installing ${missing.join(', ')}...`);
  if (isInstalled('apt-get')) {
    // One unreachable source fails the update, though the others may well have the package.
    aptGet('update');
    if (aptGet('install', '-y', '--no-install-recommends', ...missing)) return;
  }
  throw new Error(`Please install ${missing.join(', ')} with your system's package manager, then try again.`);
}

function aptGet(...args: string[]): boolean {
  const command = ['env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', '-o', 'DPkg::Lock::Timeout=120', ...args];
  const sudo = process.stdin.isTTY ? ['sudo'] : ['sudo', '--non-interactive'];
  const [program = '', ...rest] = process.getuid?.() === 0 ? command : [...sudo, ...command];
  return spawnSync(program, rest, { stdio: ['inherit', 'ignore', 'inherit'] }).status === 0;
}
