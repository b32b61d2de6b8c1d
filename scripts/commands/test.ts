import { readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import { filesIn, outFolder, projectFolder } from '../paths';
import { runTool } from '../runTool';

type Project = 'unit' | 'page' | 'engine' | 'story' | 'display';

/**
 * One after another: each run alone fills the machine, and real windows should not fight for it. The short files of two
 * kinds fill the gaps that the long stories leave.
 */
const RUNS: readonly Project[][] = [['unit', 'engine', 'story'], ['page'], ['display']];

/** People who talk to each other also wait for each other: six stories beside one another end sooner than four. */
const STORY_WORKERS = ['--maxWorkers=75%'];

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
  const counts = runsWith(args).map((projects) => runProjects(projects, args));
  const passed = counts.reduce((sum, count) => sum + count.passed, 0);
  const failed = counts.reduce((sum, count) => sum + count.failed, 0);
  for (const failure of counts.flatMap((count) => count.failures)) console.log(`\nFAILED ${failure}`);
  console.log(`${passed} passed, ${failed} failed`);
  if (failed > 0 || passed === 0) process.exitCode = 1;
}

/** Starting a project that has no such file takes longer than most tests. */
function runsWith(args: string[]): readonly Project[][] {
  const names = args.filter((arg) => !arg.startsWith('-'));
  const files = ['app', 'local-server', 'scripts', 'tests'].flatMap((folder) =>
    filesIn(folder, /\.(test|story)\.tsx?$/),
  );
  const named = new Set(files.filter((file) => names.some((name) => file.includes(name))).map(projectOf));
  if (named.size === 0) return RUNS;
  return RUNS.map((run) => run.filter((project) => named.has(project))).filter((run) => run.length > 0);
}

function projectOf(file: string): Project {
  const special = /\.(engine|display)\.test\.ts$/.exec(file)?.[1] as Project | undefined;
  if (special) return special;
  if (file.endsWith('.story.ts')) return 'story';
  return /^app\/(renderer|ui|bridge)\//.test(relative(projectFolder, file)) ? 'page' : 'unit';
}

function runProjects(projects: Project[], args: string[]): Count {
  const file = join(outFolder, 'reports', `${projects.join('-')}.json`);
  rmSync(file, { force: true });
  const reporting = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`];
  const mayBeEmpty = args.length > 0 ? ['--passWithNoTests'] : [];
  const chosen = projects.flatMap((project) => ['--project', project]);
  if (projects.includes('story')) chosen.push(...STORY_WORKERS);
  const isGreen = runTool('vitest', ['run', ...chosen, ...reporting, ...mayBeEmpty, ...args]);
  const report = readReport(file);
  // A file that does not load or an error outside any test fails the run without failing a test.
  const failed = isGreen ? 0 : Math.max(report.numFailedTests, 1);
  return { passed: report.numPassedTests, failed, failures: isGreen ? [] : failuresIn(projects, report) };
}

function failuresIn(projects: Project[], { testResults }: Report): string[] {
  const failures = testResults
    .filter(({ status }) => status === 'failed')
    .flatMap(({ name, message, assertionResults }) => {
      const file = relative(projectFolder, name);
      const failedTests = assertionResults.filter((result) => result.status === 'failed');
      if (failedTests.length === 0) return [`${file}\n${message}`];
      return failedTests.map((result) => `${file}: ${result.fullName}\n${result.failureMessages.join('\n')}`);
    });
  return failures.length > 0 ? failures : [`${projects.join(', ')}: an error outside any test, see its lines above`];
}

function readReport(file: string): Report {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return { numPassedTests: 0, numFailedTests: 0, testResults: [] };
  }
}
