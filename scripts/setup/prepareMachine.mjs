/*
 * Makes sure, before a command begins, that the machine has what the command needs. A table gives
 * the needs of the commands, and prepareMachine turns them into two lists: problems that only the
 * user can solve, and missing Debian packages. The packages are installed only where there is no
 * problem. What then remains is thrown as a single error with one line for each problem.
 */
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { findChromium } from '../../app/runtime/chromium/engine/findChromium.mjs';
import { findPortProblem } from './localPort.mjs';
import { findNodeLicence } from './nodeLicence.mjs';
import { missingReleaseSettings } from './releaseSettings.mjs';

/** Debian's packages for the programs that a command runs. @typedef {Record<string, string>} Programs */

/** @type {Programs} */
const VIRTUAL_DISPLAY = { Xvfb: 'xvfb', openbox: 'openbox' };

/** @type {Programs} */
const TESTED_DESKTOP = {
  ...VIRTUAL_DISPLAY,
  xdotool: 'xdotool',
  'dbus-daemon': 'dbus',
  openssl: 'openssl',
  weston: 'weston',
  'xdg-open': 'xdg-utils',
};

/**
 * Only Linux is asked. An X11 or a Wayland variable will do, and an empty one counts as none;
 * `start` and `dev` then need Xvfb and openbox as well.
 */
export const hasDisplay = process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);

/** @type {Record<string, { needsEngine?: boolean, needsServer?: boolean, programs?: Programs }>} */
const NEEDS = {
  start: { needsEngine: true, needsServer: true, programs: hasDisplay ? {} : VIRTUAL_DISPLAY },
  dev: { needsEngine: true, needsServer: true, programs: hasDisplay ? {} : VIRTUAL_DISPLAY },
  server: { needsServer: true },
  test: { needsEngine: true, programs: TESTED_DESKTOP },
  screens: { needsEngine: true },
  wander: { needsEngine: true },
  bench: { needsEngine: true, programs: VIRTUAL_DISPLAY },
  package: { programs: { 'dpkg-deb': 'dpkg' } },
};

/** Installs what the command lacks, or fails with everything that stands in its way: before minutes go into it. */
export async function prepareMachine(/** @type {string} */ command, /** @type {string[]} */ args) {
  // A command without an entry has no needs of its own: what is left to check is the version of
  // Node.js and, with the argument `release`, the settings.
  const { needsEngine = false, needsServer = false, programs = {} } = NEEDS[command] ?? {};
  // A check yields a sentence, or something falsy that the filter drops at the end.
  const problems = [
    findNodeProblem(),
    needsServer && (await findPortProblem()),
    needsEngine && process.env.NERLO_CHROMIUM && !findChromium() && 'NERLO_CHROMIUM names no program.',
    command === 'package' &&
      !findNodeLicence() &&
      'The package takes this Node.js along, so it needs a self-contained one with its licence file.',
    ...(args.includes('release') ? missingReleaseSettings(process.env) : []),
  ].filter(Boolean);

  const missing = Object.entries(programs).flatMap(([program, name]) => (isOnPath(program) ? [] : name));
  // A browser that NERLO_CHROMIUM names but that is not found is a problem above, and no reason to
  // install another.
  if (needsEngine && !process.env.NERLO_CHROMIUM && !findChromium()) missing.push('chromium', 'chromium-sandbox');
  // The order matters: with a problem already known, install is not called, so the system stays
  // unchanged for a command that fails anyway. The packages are then named in the same error.
  if (missing.length > 0 && (problems.length > 0 || !install(missing))) {
    problems.push(`Please install ${missing.join(', ')} with your system's package manager.`);
  }
  if (problems.length > 0) throw new Error(problems.join('\n'));
}

/**
 * For example, 20.18 is refused, while 20.19 and 21.0 pass.
 */
function findNodeProblem() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major > 20 || (major === 20 && minor >= 19)) return undefined;
  return `Nerlo-Cordo needs Node.js 20.19 or later; this is ${process.versions.node}.`;
}

function isOnPath(/** @type {string} */ program) {
  return (process.env.PATH ?? '').split(delimiter).some((folder) => existsSync(join(folder, program)));
}

function install(/** @type {string[]} */ packages) {
  if (!isOnPath('apt-get')) return false;
  console.error(`Installing ${packages.join(', ')}...`);
  // One unreachable source fails the update, though the others may well have the package.
  aptGet('update');
  return aptGet('install', '-y', '--no-install-recommends', ...packages);
}

function aptGet(/** @type {string[]} */ ...args) {
  // The variable is set through env behind sudo, because sudo usually does not pass on the
  // caller's environment.
  const command = ['env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', '-o', 'DPkg::Lock::Timeout=120', ...args];
  // Without a terminal nobody can type a password, so sudo has to fail instead of asking.
  const sudo = process.stdin.isTTY ? ['sudo'] : ['sudo', '--non-interactive'];
  const [program = '', ...rest] = process.getuid?.() === 0 ? command : [...sudo, ...command];
  // A program that could not be started has the status null, which counts as a failure too.
  return spawnSync(program, rest, { stdio: ['inherit', 'ignore', 'inherit'] }).status === 0;
}
