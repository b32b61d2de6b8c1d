import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import type { Outcome } from '../FailureReport';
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

/** Arguments go to the test runner: `npm test cipher` runs the files that are named so. */
export default function test(args: string[]): void {
  const outcomes = runsWith(args).map((projects) => runProjects(projects, args));
  const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
  const failures = outcomes.flatMap((outcome) => outcome.failures);
  for (const failure of failures) console.log(`\nFAILED ${failure}`);
  console.log(`${passed} passed, ${failures.length} failed`);
  if (failures.length > 0 || passed === 0) process.exitCode = 1;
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

function runProjects(projects: Project[], args: string[]): Outcome {
  const file = join(outFolder, 'reports', `${projects.join('-')}.json`);
  rmSync(file, { force: true });
  process.env.NERLO_OUTCOME = file;
  const reporting = ['--reporter=default', `--reporter=${join(projectFolder, 'scripts/FailureReport.ts')}`];
  const mayBeEmpty = args.length > 0 ? ['--passWithNoTests'] : [];
  const chosen = projects.flatMap((project) => ['--project', project]);
  if (projects.includes('story')) chosen.push(...STORY_WORKERS);
  const isGreen = runTool('vitest', ['run', ...chosen, ...reporting, ...mayBeEmpty, ...args]);
  const { passed, failures } = readOutcome(file);
  if (!isGreen && failures.length === 0) failures.push(`${projects.join(', ')}: the run itself, see its lines above`);
  return { passed, failures };
}

function readOutcome(file: string): Outcome {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : { passed: 0, failures: [] };
}
