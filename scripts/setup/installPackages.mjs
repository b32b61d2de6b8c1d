import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { isRunning } from './isRunning.mjs';

const PACKAGES = 'node_modules';
const STAMP = join(PACKAGES, '.installed-lock');
const WORKSHOPS = '.local';
const WORKSHOP_NAME = /^packages\.(\d+)$/;

/**
 * The packages are installed aside and moved into place as a whole. So an installation that is broken off, and one that
 * runs beside another, leave nothing half done.
 */
export async function installPackages({ isDamaged = false } = {}) {
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
  removeOrphans();
  if (!isDamaged && isInstalled(wanted)) return;
  console.error('Installing packages...');
  const workshop = join(WORKSHOPS, `packages.${process.pid}`);
  mkdirSync(workshop, { recursive: true });
  try {
    copyFileSync('package.json', join(workshop, 'package.json'));
    await runInstaller(workshop);
    writeFileSync(join(workshop, STAMP), wanted);
    // Another command may have been quicker, and runs on its packages already.
    if (!isDamaged && isInstalled(wanted)) return;
    if (existsSync(PACKAGES)) renameSync(PACKAGES, join(workshop, 'before'));
    renameSync(join(workshop, PACKAGES), PACKAGES);
  } finally {
    rmSync(workshop, { recursive: true, force: true, maxRetries: 5 });
  }
}

/** Whether a command failed for want of a package's file, which the quick look at every start does not notice. */
export function isForWantOfPackages(/** @type {unknown} */ error) {
  const { code = '', message = '' } = /** @type {NodeJS.ErrnoException} */ (error);
  return /MODULE_NOT_FOUND$/.test(code) && /node_modules|package '/.test(message);
}

/** Looks for every package that the installer has listed. */
function isInstalled(/** @type {string} */ wanted) {
  try {
    if (readFileSync(STAMP, 'utf8') !== wanted) return false;
    const { packages } = JSON.parse(readFileSync(join(PACKAGES, '.package-lock.json'), 'utf8'));
    return Object.keys(packages).every((folder) => existsSync(join(folder, 'package.json')));
  } catch {
    return false;
  }
}

/** What a killed command has left behind. */
function removeOrphans() {
  for (const name of existsSync(WORKSHOPS) ? readdirSync(WORKSHOPS) : []) {
    const pid = WORKSHOP_NAME.exec(name)?.[1];
    if (!pid || isRunning(Number(pid))) continue;
    try {
      rmSync(join(WORKSHOPS, name), { recursive: true, force: true, maxRetries: 5 });
    } catch {
      // Its installer has outlived it and still writes there. A later start finds it done.
    }
  }
}

/**
 * At first every package is taken from its usual address, or as the machine has kept it of an earlier installation: that
 * takes half the time, and the lock file's checksums hold for both. A registry may keep its files elsewhere, so a failure
 * is followed by a try that asks it for everything.
 */
async function runInstaller(/** @type {string} */ folder) {
  const lock = readFileSync('package-lock.json', 'utf8');
  const lockCopy = join(folder, 'package-lock.json');
  writeFileSync(lockCopy, withUsualAddresses(lock));
  if (await runNpm(folder, '--replace-registry-host=always', '--prefer-offline', '--fetch-retries=0')) return;
  console.error('Trying again, with fresh lists of all packages...');
  writeFileSync(lockCopy, lock);
  if (!(await runNpm(folder))) throw new Error('The packages could not be installed; npm says why above.');
}

/** The lock file names no addresses, because the registry is everybody's own choice. The installer puts in its host. */
function withUsualAddresses(/** @type {string} */ lock) {
  const { packages = {}, ...others } = JSON.parse(lock);
  for (const [folder, entry] of Object.entries(packages)) {
    if (!folder) continue;
    const name = entry.name ?? folder.replace(/^.*node_modules\//, '');
    entry.resolved ??= `https://registry.invalid/${name}/-/${name.replace(/^.*\//, '')}-${entry.version}.tgz`;
  }
  return JSON.stringify({ ...others, packages });
}

/**
 * A signal ends the installer first, and this command after it. Asked politely, npm goes on for a minute to take back what
 * is thrown away here anyway.
 */
async function runNpm(/** @type {string} */ folder, /** @type {string[]} */ ...options) {
  const args = ['ci', '--include=dev', '--loglevel=error', '--no-audit', '--no-fund', ...options];
  const installer = spawn('npm', args, { cwd: folder, stdio: ['ignore', 2, 2], shell: process.platform === 'win32' });
  /** @type {NodeJS.Signals | undefined} */
  let received;
  const end = (/** @type {NodeJS.Signals} */ signal) => {
    received = signal;
    installer.kill('SIGKILL');
  };
  const signals = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']);
  for (const signal of signals) process.on(signal, end);
  const code = await new Promise((resolve, reject) => installer.on('error', reject).on('close', resolve));
  for (const signal of signals) process.off(signal, end);
  if (received) throw new Error('The installation of the packages was broken off; the next start begins it anew.');
  return code === 0;
}
