import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { ensureChromium } from '../ensureChromium';
import { outFolder } from '../paths';
import { runTool } from '../runTool';
import { ensurePrograms } from '../systemPackages';

/** One after another: each kind alone fills the machine, and real windows should not fight for it. */
const projects = ['unit', 'page', 'engine', 'story', 'display'];

/** Three times what the page tests take. Their runner has no limit of its own for a frame that stops answering. */
const PAGE_RUN_LIMIT_MS = 9 * 60_000;

interface Report {
  numPassedTests: number;
  numFailedTests: number;
}

/** Arguments go to the test runner: `npm test cipher` runs the files that are named so. */
export default function test(args: string[]): void {
  ensureChromium();
  ensurePrograms({
    Xvfb: 'xvfb',
    openbox: 'openbox',
    xdotool: 'xdotool',
    'dbus-daemon': 'dbus',
    openssl: 'openssl',
    weston: 'weston',
    'xdg-open': 'xdg-utils',
  });

  const counts = projects.map((project) => runProject(project, args));
  const passed = counts.reduce((sum, count) => sum + count.passed, 0);
  const failed = counts.reduce((sum, count) => sum + count.failed, 0);
  console.log(`${passed} passed, ${failed} failed`);
  if (failed > 0 || passed === 0) process.exitCode = 1;
}

function runProject(project: string, args: string[]): { passed: number; failed: number } {
  const file = join(outFolder, 'reports', `${project}.json`);
  rmSync(file, { force: true });
  const reporting = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`];
  const mayBeEmpty = args.length > 0 ? ['--passWithNoTests'] : [];
  const command = ['run', '--project', project, ...reporting, ...mayBeEmpty, ...args];
  const startedAt = Date.now();
  let isGreen = runTool('vitest', command, project === 'page' ? PAGE_RUN_LIMIT_MS : undefined);
  // Only a run without a verdict is made again, never one that has reported a failure.
  if (project === 'page' && !existsSync(file) && Date.now() - startedAt >= PAGE_RUN_LIMIT_MS) {
    console.error('The runner of the page tests came to no end. They run once more.');
    isGreen = runTool('vitest', command);
  }
  const { numPassedTests, numFailedTests } = readReport(file);
  // A file that does not load or an error outside any test fails the run without failing a test.
  return { passed: numPassedTests, failed: isGreen ? 0 : Math.max(numFailedTests, 1) };
}

function readReport(file: string): Report {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return { numPassedTests: 0, numFailedTests: 0 };
  }
}
