import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import buildForStories from '../../tests/support/buildForStories';
import type { Outcome } from '../FailureReport';
import { filesIn, outFolder, projectFolder } from '../paths';
import { toolFile } from '../runTool';

type Project = 'unit' | 'page' | 'engine' | 'story' | 'display';

interface Run {
  projects: Project[];
  options?: string[];
}

/** Also those who talk to each other wait for each other: six stories beside one another end sooner than four. */
const MORE_WORKERS = '--maxWorkers=75%';
/** The runner breaks off when one that has things to clean up is ended for want of work while others go on. */
const KEPT_WORKERS = '--minWorkers=75%';

/**
 * One step after another: each alone fills the machine. The first needs no application, which is built meanwhile. The
 * display's few long files wait a good deal, and go on beside the stories.
 */
const STEPS: readonly (readonly Run[])[] = [
  [{ projects: ['unit', 'engine'], options: [MORE_WORKERS] }],
  [
    // In one process after another, files can hand on the programs that they have started.
    { projects: ['story'], options: [MORE_WORKERS, KEPT_WORKERS, '--no-isolate'] },
    { projects: ['display'], options: ['--maxWorkers=25%'] },
  ],
  [{ projects: ['page'] }],
];

/** Arguments go to the test runner: `npm test cipher` runs the files that are named so. */
export default async function test(args: string[]): Promise<void> {
  const steps = stepsWith(args);
  const building = steps.slice(1).flat().some(needsApplication) && buildMeanwhile();
  const outcomes: Outcome[] = [];
  for (const step of steps) {
    if (step !== steps[0]) await building;
    // Runs that begin together would build at the same time.
    if (step.length > 1) await buildForStories();
    outcomes.push(...(await runStep(step, args)));
  }
  const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
  const failures = outcomes.flatMap((outcome) => outcome.failures);
  for (const failure of failures) console.log(`\nFAILED ${failure}`);
  console.log(`${passed} passed, ${failures.length} failed`);
  if (failures.length > 0 || passed === 0) process.exitCode = 1;
}

const needsApplication = ({ projects }: Run) => projects.includes('story') || projects.includes('display');

/** A build that fails is tried again, and told, by whoever needs it. */
function buildMeanwhile(): Promise<unknown> {
  const building = spawn(process.execPath, ['scripts/run.mjs', 'build'], { stdio: 'ignore' });
  return new Promise((resolve) => building.on('close', resolve));
}

/** Starting a project that has no such file takes longer than most tests. */
function stepsWith(args: string[]): typeof STEPS {
  const names = args.filter((arg) => !arg.startsWith('-'));
  const files = ['app', 'local-server', 'scripts', 'tests'].flatMap((folder) =>
    filesIn(folder, /\.(test|story)\.tsx?$/),
  );
  const named = new Set(files.filter((file) => names.some((name) => file.includes(name))).map(projectOf));
  if (named.size === 0) return STEPS;
  const narrow = (run: Run) => ({ ...run, projects: run.projects.filter((project) => named.has(project)) });
  const steps = STEPS.map((step) => step.map(narrow).filter(({ projects }) => projects.length > 0));
  return steps.filter((step) => step.length > 0);
}

function projectOf(file: string): Project {
  const special = /\.(engine|display)\.test\.ts$/.exec(file)?.[1] as Project | undefined;
  if (special) return special;
  if (file.endsWith('.story.ts')) return 'story';
  return /^app\/(renderer|ui|bridge)\//.test(relative(projectFolder, file)) ? 'page' : 'unit';
}

/** The first run speaks at once, and each other one when it has ended. */
function runStep(runs: readonly Run[], args: string[]): Promise<Outcome[]> {
  return Promise.all(runs.map((run, index) => runProjects(run, args, index === 0)));
}

async function runProjects({ projects, options = [] }: Run, args: string[], speaksAtOnce: boolean): Promise<Outcome> {
  const file = join(outFolder, 'reports', `${projects.join('-')}.json`);
  rmSync(file, { force: true });
  const reporting = ['--reporter=default', `--reporter=${join(projectFolder, 'scripts/FailureReport.ts')}`];
  const mayBeEmpty = args.length > 0 ? ['--passWithNoTests'] : [];
  const chosen = projects.flatMap((project) => ['--project', project]);
  const isGreen = await runTests(
    ['run', ...chosen, ...options, ...reporting, ...mayBeEmpty, ...args],
    { ...process.env, NERLO_OUTCOME: file },
    speaksAtOnce,
  );
  const { passed, failures } = readOutcome(file);
  if (!isGreen && failures.length === 0) failures.push(`${projects.join(', ')}: the run itself, see its lines above`);
  return { passed, failures };
}

async function runTests(args: string[], env: NodeJS.ProcessEnv, speaksAtOnce: boolean): Promise<boolean> {
  const runner = spawn(toolFile('vitest'), args, {
    env,
    stdio: speaksAtOnce ? 'inherit' : ['ignore', 'pipe', 'pipe'],
    shell: process.platform === 'win32',
  });
  const words: Buffer[] = [];
  for (const output of [runner.stdout, runner.stderr]) output?.on('data', (chunk) => words.push(chunk));
  const [code] = await once(runner, 'close');
  process.stdout.write(Buffer.concat(words));
  return code === 0;
}

function readOutcome(file: string): Outcome {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : { passed: 0, failures: [] };
}
