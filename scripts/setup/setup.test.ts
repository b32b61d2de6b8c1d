/*
 * Tests the setup scripts mostly from outside, as child processes with an environment of their
 * own. The tests of complaints run a command that has to fail and compare what it writes to
 * stderr. The tests of the installation build a small project in a temporary folder, where a
 * script takes the place of npm, and follow its progress by files that the script and the test
 * leave for each other.
 */
import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLocalServer } from '../../local-server';
import { projectFolder } from '../paths';

/** Empty, so that no program is found there. */
function emptyFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'nerlo-setup-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/**
 * The given variables replace the environment, so settings and displays of the tester's machine do
 * not count. With an empty folder as PATH, apt-get is not found either, so missing packages are
 * named and not installed. Node.js itself starts by its full path.
 */
async function complaintsOf(command: string[], env: NodeJS.ProcessEnv): Promise<string[]> {
  const script = join(projectFolder, 'scripts/run.mjs');
  const run = promisify(execFile)(process.execPath, [script, ...command], { env: { PATH: emptyFolder(), ...env } });
  // A run that succeeds fails the test; the second handler does not catch that, since it only
  // receives the rejection of the run itself, whose error carries stderr.
  const { stderr } = await run.then(
    () => expect.fail('It ran'),
    (error: { stderr: string }) => error,
  );
  return stderr.trim().split('\n');
}

test('a command names everything that it lacks before it sets anything up', async () => {
  expect(await complaintsOf(['start'], { NERLO_PORT: 'any', NERLO_CHROMIUM: '/nothing' })).toEqual([
    'NERLO_PORT must be a number from 1 to 65535.',
    'NERLO_CHROMIUM names no program.',
    "Please install xvfb, openbox with your system's package manager.",
  ]);
  // Five of the six release settings are missing, as the password is given, and dpkg makes the
  // sixth line. This counts on the Node.js that runs the test having its licence file.
  expect(await complaintsOf(['package', 'release'], { NERLO_AES_PASSWORD: 'a' })).toHaveLength(6);
});

test("another copy's server is not taken for one's own", async () => {
  const server = await startLocalServer({ mark: 'of another copy' });
  onTestFinished(() => server.close());
  // The server answers with a mark that differs from serverMark, so the message speaks of another
  // copy and not of another program.
  expect(await complaintsOf(['server'], { NERLO_PORT: String(server.port) })).toEqual([
    expect.stringMatching(/^The local server of another copy.+choose a port with NERLO_PORT\.$/),
  ]);
});

test('a program that hangs up is a stranger at once, and a busy server of this copy is none', async () => {
  // The listener looks this function up at each connection, so the test can change the behaviour
  // on the same port later.
  let answer = (socket: Socket) => void socket.destroy();
  const listener = createServer((socket) => answer(socket)).listen(0, '127.0.0.1');
  onTestFinished(() => void listener.close());
  await once(listener, 'listening');
  const { port } = listener.address() as AddressInfo;
  // The module reads NERLO_PORT while it loads, so the variable must be set before the import.
  vi.stubEnv('NERLO_PORT', String(port));
  const { findPortProblem, serverMark } = await import('./localPort.mjs');
  expect(await findPortProblem()).toMatch(/^Another program/);

  const body = JSON.stringify({ artifact: 'local-server', mark: serverMark });
  // Three seconds are well within the 20 that findOwner waits. The length in characters serves as
  // the length in bytes because the body is plain ASCII.
  answer = (socket) =>
    void setTimeout(() => socket.end(`HTTP/1.1 200 OK\r\nContent-Length: ${body.length}\r\n\r\n${body}`), 3000);
  expect(await findPortProblem()).toBeUndefined();
});

/** A project with one package, and a script that stands in for npm's installing. */
function projectWithInstaller(script: (folder: string) => string) {
  const folder = emptyFolder();
  writeFileSync(join(folder, 'package.json'), '{}');
  // The entry has no `resolved`, so the first try has to work out an address from the registry,
  // the name and the version.
  writeFileSync(join(folder, 'package-lock.json'), '{"packages":{"node_modules/half":{"version":"1.0.0"}}}');
  mkdirSync(join(folder, 'bin'));
  // The first line names Node.js by its full path, because the PATH of the command holds nothing
  // but this `bin` folder.
  writeFileSync(join(folder, 'bin/npm'), `#!${process.execPath}\n${ANSWER_CONFIG}${script(folder)}`, { mode: 0o755 });

  const has = (name: string) => existsSync(join(folder, name));
  // The command runs in the project's folder, since installPackages works with relative paths.
  // `ended` listens from the start, so that a quick end is not missed, and resolves to the exit
  // code and the signal.
  const install = () => {
    const module = join(projectFolder, 'scripts/setup/installPackages.mjs');
    const script = `import(${JSON.stringify(module)}).then((it) => it.installPackages())`;
    const command = spawn(process.execPath, ['-e', script], { cwd: folder, env: { PATH: join(folder, 'bin') } });
    return { command, ended: once(command, 'close') };
  };
  return { folder, has, install };
}

/**
 * Put before each script, so that the question for the registry ends here and the rest runs only
 * for `npm ci`. The slash at the end has to be stripped by registryFor.
 */
const ANSWER_CONFIG = `
  if (process.argv[2] === 'config') {
    console.log('https://registry.test/path/');
    process.exit();
  }`;

/**
 * The script around it must have writeFileSync at hand and the package's folder made. The list
 * comes last, as with the real installer.
 */
const INSTALL_HALF = `
  writeFileSync('node_modules/half/package.json', '{}');
  writeFileSync('node_modules/.package-lock.json', '{"packages":{"node_modules/half":{}}}');`;

/** Its installer waits in the middle of its work until it may end, whatever signal comes. */
function projectWithSlowInstaller() {
  // `node_modules` is relative and so lands in the workshop, where npm runs; the two marker files
  // have full paths, so that the test can reach them. As SIGINT is ignored, it takes the SIGKILL
  // of runNpm to end this script.
  const { folder, has, install } = projectWithInstaller(
    (folder) => `
    const { existsSync, mkdirSync, writeFileSync } = require('node:fs');
    mkdirSync('node_modules/half', { recursive: true });
    writeFileSync('${folder}/has-begun', '');
    process.on('SIGINT', () => {});
    const timer = setInterval(() => {
      if (!existsSync('${folder}/may-end')) return;
      ${INSTALL_HALF}
      clearInterval(timer);
    }, 20);`,
  );
  // Returns once the installer is in the middle of its work. The marker of an earlier run must go
  // first, or the wait would be over at once; the race also ends it when the command stops early.
  const begin = async () => {
    rmSync(join(folder, 'has-begun'), { force: true });
    const installation = install();
    await Promise.race([installation.ended, expect.poll(() => has('has-begun')).toBe(true)]);
    return installation;
  };
  return { folder, has, install: begin };
}

test('an installation that is broken off leaves nothing half done, and one beside it does no harm', async () => {
  const { folder, has, install } = projectWithSlowInstaller();
  const brokenOff = await install();
  brokenOff.command.kill('SIGINT');
  await brokenOff.ended;
  // The `finally` of installPackages has removed the workshop, and only its empty parent is left.
  expect([has('node_modules'), readdirSync(join(folder, '.local'))]).toEqual([false, []]);

  // SIGKILL leaves the command no chance to clean up, so its workshop stays behind. The next
  // command finds that the process in the folder's name is gone and removes it, which the empty
  // `.local` below confirms.
  const killed = await install();
  killed.command.kill('SIGKILL');
  const next = await install();
  expect(has('node_modules')).toBe(false);
  writeFileSync(join(folder, 'may-end'), '');
  await next.ended;
  expect([has('node_modules/half/package.json'), readdirSync(join(folder, '.local'))]).toEqual([true, []]);

  // A package that somebody has deleted comes back.
  rmSync(join(folder, 'node_modules/half'), { recursive: true });
  // The stamp still matches the lock file, so only the look for each listed package can notice the
  // loss. `may-end` is still there, so this installer does not wait.
  await (await install()).ended;
  expect(has('node_modules/half/package.json')).toBe(true);
});

// The script refuses a lock file with the derived address, as npm would if nothing were there. The
// second try gets the lock file unchanged and goes through.
test('a registry that keeps its files at unusual addresses is asked for them', async () => {
  const { has, install } = projectWithInstaller(
    () => `
    const { mkdirSync, readFileSync, writeFileSync } = require('node:fs');
    if (readFileSync('package-lock.json', 'utf8').includes('https://registry.test/path/half/-/half-1.0.0.tgz'))
      process.exit(1);
    mkdirSync('node_modules/half', { recursive: true });
    ${INSTALL_HALF}`,
  );
  expect(await install().ended).toEqual([0, null]);
  expect(has('node_modules/half/package.json')).toBe(true);
});

test('an installer that stops half-way and reports success has failed', async () => {
  const { has, install } = projectWithInstaller(
    () => `require('node:fs').mkdirSync('node_modules/half', { recursive: true });`,
  );
  // There is no list of packages after either try, so runInstaller throws, and the unhandled
  // rejection ends the command with code 1.
  expect(await install().ended).toEqual([1, null]);
  expect(has('node_modules')).toBe(false);
});

test('what the installer lists but leaves out, being for other systems, is not missing', async () => {
  const { folder, install } = projectWithInstaller(
    (folder) => `
    const { appendFileSync, mkdirSync, writeFileSync } = require('node:fs');
    appendFileSync('${folder}/runs', '.');
    mkdirSync('node_modules');
    writeFileSync('node_modules/.package-lock.json', '{"packages":{"node_modules/half":{"ideallyInert":true}}}');`,
  );
  await install().ended;
  await install().ended;
  // One dot for two commands: the second found the stamp and a list without gaps, and did not call
  // npm again.
  expect(readFileSync(join(folder, 'runs'), 'utf8')).toBe('.');
});
