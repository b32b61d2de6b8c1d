import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { copyFileSync, existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { removeOrphans } from './orphans.mjs';

const PACKAGES = 'node_modules';
const STAMP = join(PACKAGES, '.installed-lock');
const WORKSHOPS = '.local';
const WORKSHOP = 'packages';
/** On Windows, npm is a script. */
const NPM = { shell: process.platform === 'win32' };

/**
 * The packages are installed aside and moved into place as a whole. So an installation that is broken off, and one that
 * runs beside another, leave nothing half done.
 */
export async function installPackages({ isDamaged = false } = {}) {
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
  removeOrphans(WORKSHOPS, WORKSHOP);
  if (!isDamaged && isInstalled(wanted)) return;
  console.error('Installing packages...');
  const workshop = join(WORKSHOPS, `${WORKSHOP}.${process.pid}`);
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

const isInstalled = (/** @type {string} */ wanted) =>
  existsSync(STAMP) && readFileSync(STAMP, 'utf8') === wanted && hasAllPackages('.');

/**
 * Looks for every package that the installer has listed, which is the last thing that it does. Some versions also list what
 * is for other systems, and call it inert.
 */
function hasAllPackages(/** @type {string} */ folder) {
  try {
    const { packages } = JSON.parse(readFileSync(join(folder, PACKAGES, '.package-lock.json'), 'utf8'));
    return Object.entries(packages).every(
      ([path, { ideallyInert }]) => ideallyInert || existsSync(join(folder, path, 'package.json')),
    );
  } catch {
    return false;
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
  writeFileSync(lockCopy, withUsualAddresses(lock, registryFor(folder)));
  if (await runNpm(folder, '--prefer-offline', '--fetch-retries=0')) return;
  console.error('Trying again, with fresh lists of all packages...');
  writeFileSync(lockCopy, lock);
  if (await runNpm(folder)) return;
  throw new Error(
    'The packages could not be installed. npm says why above; if it only blames itself, it does not reach its registry.',
  );
}

/** With its path: what npm itself puts into addresses is, in some versions, the host alone. */
function registryFor(/** @type {string} */ folder) {
  const { stdout } = spawnSync('npm', ['config', 'get', 'registry'], { ...NPM, cwd: folder, encoding: 'utf8' });
  return stdout?.trim().replace(/\/*$/, '');
}

/** The lock file names no addresses, because the registry is everybody's own choice. */
function withUsualAddresses(/** @type {string} */ lock, /** @type {string} */ registry) {
  const { packages = {}, ...others } = JSON.parse(lock);
  for (const [folder, entry] of Object.entries(packages)) {
    if (!folder) continue;
    const name = entry.name ?? folder.replace(/^.*node_modules\//, '');
    entry.resolved ??= `${registry}/${name}/-/${name.replace(/^.*\//, '')}-${entry.version}.tgz`;
  }
  return JSON.stringify({ ...others, packages });
}

/**
 * A signal ends the installer first, and this command after it. Asked politely, npm goes on for a minute to take back what
 * is thrown away here anyway.
 */
async function runNpm(/** @type {string} */ folder, /** @type {string[]} */ ...options) {
  const args = ['ci', '--include=dev', '--loglevel=error', '--no-audit', '--no-fund', ...options];
  const installer = spawn('npm', args, { ...NPM, cwd: folder, stdio: ['ignore', 2, 2] });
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
  // Without a network, some versions stop half-way and report success.
  return code === 0 && hasAllPackages(folder);
}
