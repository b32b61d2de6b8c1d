import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import { ensureChromium } from '../ensureChromium';
import { filesIn, outFolder, projectFolder } from '../paths';
import { runTool } from '../runTool';
import { ensurePrograms } from '../systemPackages';

/** One after another: each kind alone fills the machine, and real windows should not fight for it. */
const projects = ['unit', 'page', 'engine', 'story', 'display'] as const;
type Project = (typeof projects)[number];

/** Fills the page's storage to the brim. A test file that begins meanwhile may never load, so this one runs alone. */
const STORAGE_TEST = 'app/renderer/core/page-encryption/StorageMiddleware.test.ts';

/**
 * The page tests' runner has no limit for a file that never begins. So they run in parts of about a minute, and a part
 * that ends without any verdict runs again. A failure is never repeated.
 */
const PAGE_PARTS = 9;
/** On a machine that does as much again beside them, a part takes three minutes. */
const PAGE_PART_LIMIT_MS = 300_000;
const PAGE_PART_ATTEMPTS = 4;

/** People who talk to each other also wait for each other, so more stories fit beside one another than other tests. */
const STORY_WORKERS = '75%';

interface Count {
  passed: number;
  failed: number;
  /** What failed, with the reasons: the runner's own lines lie far above the closing one. */
  failures: string[];
}

interface Report {
  numPassedTests: number;
  numFailedTests: number;
  testResults: {
    name: string;
    status: string;
    message: string;
    assertionResults: { fullName: string; status: string; failureMessages: string[] }[];
  }[];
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

  const counts = projectsWith(args).flatMap((project) =>
    project === 'page' && args.length === 0 ? runPageParts() : runProject(project, args),
  );
  const passed = counts.reduce((sum, count) => sum + count.passed, 0);
  const failed = counts.reduce((sum, count) => sum + count.failed, 0);
  for (const failure of counts.flatMap((count) => count.failures)) console.log(`\nFAILED ${failure}`);
  console.log(`${passed} passed, ${failed} failed`);
  if (failed > 0 || passed === 0) process.exitCode = 1;
}

/** Starting a project that has no such file takes longer than most tests. */
function projectsWith(args: string[]): readonly Project[] {
  const names = args.filter((arg) => !arg.startsWith('-'));
  const files = ['app', 'local-server', 'scripts', 'tests'].flatMap((folder) =>
    filesIn(folder, /\.(test|story)\.tsx?$/),
  );
  const named = new Set(files.filter((file) => names.some((name) => file.includes(name))).map(projectOf));
  return named.size > 0 ? projects.filter((project) => named.has(project)) : projects;
}

function projectOf(file: string): Project {
  const special = /\.(engine|display)\.test\.ts$/.exec(file)?.[1] as Project | undefined;
  if (special) return special;
  if (file.endsWith('.story.ts')) return 'story';
  return /^app\/(renderer|ui|bridge)\//.test(relative(projectFolder, file)) ? 'page' : 'unit';
}

function runPageParts(): Count[] {
  const parts = Array.from({ length: PAGE_PARTS }, (_, index) => [
    `--shard=${index + 1}/${PAGE_PARTS}`,
    `--exclude=${STORAGE_TEST}`,
  ]);
  return [[STORAGE_TEST], ...parts].map((part) => {
    for (let attempt = 1; ; attempt++) {
      const count = runProject('page', part, PAGE_PART_LIMIT_MS);
      if (existsSync(reportFileOf('page')) || attempt === PAGE_PART_ATTEMPTS) return count;
      console.error(`A part of the page tests came to no verdict, and runs again: ${part[0]}`);
    }
  });
}

function reportFileOf(project: string): string {
  return join(outFolder, 'reports', `${project}.json`);
}

function runProject(project: Project, args: string[], limitMs?: number): Count {
  const file = reportFileOf(project);
  rmSync(file, { force: true });
  const reporting = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`];
  const mayBeEmpty = args.length > 0 ? ['--passWithNoTests'] : [];
  const workers = project === 'story' ? [`--maxWorkers=${STORY_WORKERS}`] : [];
  const isGreen = runTool(
    'vitest',
    ['run', '--project', project, ...reporting, ...mayBeEmpty, ...workers, ...args],
    limitMs,
  );
  const report = readReport(file);
  // A file that does not load or an error outside any test fails the run without failing a test.
  const failed = isGreen ? 0 : Math.max(report.numFailedTests, 1);
  return { passed: report.numPassedTests, failed, failures: isGreen ? [] : failuresIn(project, report) };
}

function failuresIn(project: Project, { testResults }: Report): string[] {
  const failures = testResults
    .filter(({ status }) => status === 'failed')
    .flatMap(({ name, message, assertionResults }) => {
      const file = relative(projectFolder, name);
      const failedTests = assertionResults.filter((result) => result.status === 'failed');
      if (failedTests.length === 0) return [`${file}\n${message}`];
      return failedTests.map((result) => `${file}: ${result.fullName}\n${result.failureMessages.join('\n')}`);
    });
  return failures.length > 0 ? failures : [`${project}: an error outside any test, see its lines above`];
}

function readReport(file: string): Report {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return { numPassedTests: 0, numFailedTests: 0, testResults: [] };
  }
}
