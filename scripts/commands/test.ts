import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { ensureChromium } from '../ensureChromium';
import { outFolder } from '../paths';
import { runTool } from '../runTool';
import { ensurePrograms } from '../systemPackages';

/** One after another: each kind alone fills the machine, and real windows should not fight for it. */
const projects = ['unit', 'page', 'engine', 'story', 'display'];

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
  const isGreen = runTool('vitest', ['run', '--project', project, ...reporting, ...mayBeEmpty, ...args]);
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
