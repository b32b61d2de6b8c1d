import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { type GivenOptions, givenOptions } from '../givenOptions';
import { endWithParent, filesIn, outFolder, projectFolder } from '../paths';
import type { Outcome } from '../RunReport';
import { removeIfQuiet, removeOrphans } from '../setup/orphans.mjs';

type Project = 'unit' | 'page' | 'engine' | 'story' | 'display';

interface Run {
  projects: Project[];
  /** Of the machine's cores. */
  share?: string;
  /** The next run begins beside it. */
  leavesRoom?: boolean;
}

/**
 * Also those who talk to each other wait for each other: six stories beside one another end sooner than four. One process
 * takes file after file: it need not load every module anew, and hands on the programs that it has started. All processes
 * stay, because the runner breaks off when one that has things to clean up is ended for want of work.
 */
const lastingWorkers = (share: string) => [`--maxWorkers=${share}`, `--minWorkers=${share}`, '--no-isolate'];

/**
 * Each run but the first alone fills the machine, and real windows should not fight for it. So the next one waits until
 * the last files of the one before leave cores idle. The first two need no application, which is built meanwhile.
 */
const RUNS: readonly Run[] = [
  { projects: ['unit'], share: '25%', leavesRoom: true },
  { projects: ['engine'], share: '75%' },
  { projects: ['display'], share: '75%' },
  { projects: ['story'], share: '75%' },
  { projects: ['page'] },
];

/**
 * Memory in large pages, where the system's C library knows them: the programs of the stories begin and sign in with a
 * tenth less processor time.
 */
const LARGE_PAGES = { GLIBC_TUNABLES: 'glibc.malloc.hugetlb=1' };

/** Arguments go to the test runner: `npm test cipher` runs the files that are named so. */
export default async function test(typed: string[]): Promise<void> {
  const given = givenOptions(typed);
  const TMPDIR = ownTempFolder();
  const runs = runsWith(given);
  const building = runs.slice(1).some(needsApplication) ? buildMeanwhile() : undefined;
  const running: Promise<Outcome>[] = [];
  for (const run of runs) {
    if (needsApplication(run)) await building;
    const { hasRoom, outcome } = startProjects(run, given, { TMPDIR });
    running.push(outcome);
    if (!run.leavesRoom) await hasRoom;
  }
  const outcomes = await Promise.all(running);
  const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
  const failures = outcomes.flatMap((outcome) => outcome.failures);
  for (const { unsteady } of outcomes)
    for (const test of unsteady) console.log(`\nPASSED ONLY AT A SECOND TRY ${test}`);
  for (const failure of failures) console.log(`\nFAILED ${failure}`);
  console.log(`${passed} passed, ${failures.length} failed`);
  if (failures.length > 0 || passed === 0) process.exitCode = 1;
}

/** For all that the tests and their browsers put aside: when this run is killed, the next one removes it. */
function ownTempFolder(): string {
  const name = 'nerlo-tests';
  removeOrphans(tmpdir(), name);
  const folder = mkdtempSync(join(tmpdir(), `${name}.${process.pid}.`));
  process.on('exit', () => removeIfQuiet(folder));
  return folder;
}

const needsApplication = ({ projects }: Run) => projects.includes('story') || projects.includes('display');

/** A build that fails is tried again, and told, by the tests that need it. */
function buildMeanwhile(): Promise<unknown> {
  const building = spawn(process.execPath, ['scripts/run.mjs', 'build'], { stdio: 'ignore' });
  return new Promise((resolve) => building.on('close', resolve));
}

/** Starting a project that has no such file takes longer than most tests. */
function runsWith({ args, projects: chosen }: GivenOptions): readonly Run[] {
  const names = args.filter((arg) => !arg.startsWith('-'));
  const files = ['app', 'local-server', 'scripts', 'tests'].flatMap((folder) =>
    filesIn(folder, /\.(test|story)\.tsx?$/),
  );
  const named = new Set(files.filter((file) => names.some((name) => file.includes(name))).map(projectOf));
  const isWanted = (project: Project) =>
    (named.size === 0 || named.has(project)) && (chosen.length === 0 || chosen.includes(project));
  return RUNS.map((run) => ({ ...run, projects: run.projects.filter(isWanted) })).filter(
    ({ projects }) => projects.length > 0,
  );
}

function projectOf(file: string): Project {
  const special = /\.(engine|display)\.test\.ts$/.exec(file)?.[1] as Project | undefined;
  if (special) return special;
  if (file.endsWith('.story.ts')) return 'story';
  return /^app\/(renderer|ui|bridge)\//.test(relative(projectFolder, file)) ? 'page' : 'unit';
}

function startProjects({ projects, share }: Run, given: GivenOptions, settings: NodeJS.ProcessEnv) {
  const file = join(outFolder, 'reports', `${projects.join('-')}.json`);
  rmSync(file, { force: true });
  const usual = [
    ...(share ? lastingWorkers(given.workers ?? share) : []),
    '--reporter=default',
    ...(given.args.length > 0 ? ['--passWithNoTests'] : []),
  ];
  const runnerArgs = [
    ...projects.map((project) => `--project=${project}`),
    ...given.without(usual),
    `--reporter=${join(projectFolder, 'scripts/RunReport.ts')}`,
    ...given.args,
  ];
  const runner = spawn(process.execPath, [...endWithParent, 'node_modules/vitest/vitest.mjs', 'run', ...runnerArgs], {
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
    env: { ...(projects.includes('story') && LARGE_PAGES), ...process.env, ...settings, NERLO_OUTCOME: file },
  });
  const ended = once(runner, 'close');
  const outcome = ended.then(([code]) => {
    const outcome = readOutcome(file);
    if (code !== 0 && outcome.failures.length === 0)
      outcome.failures.push(`${projects.join(', ')}: the run itself, see its lines above`);
    return outcome;
  });
  return { hasRoom: Promise.race([once(runner, 'message'), ended]), outcome };
}

function readOutcome(file: string): Outcome {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : { passed: 0, failures: [], unsteady: [] };
}
