/*
 * Produces the folder that the application runs from, and skips the work when a fingerprint of
 * settings and sources matches the stamp of the last build. A new build is filled in a draft
 * folder beside the final one, stamped last, and then renamed into place, so a folder with a stamp
 * is a complete one. Drafts carry the process id in their name, which lets a later build recognise
 * and remove those whose process has ended.
 */
import { createHash } from 'node:crypto';
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import project from '../../package.json';
import { filesIn, outFolder, projectFolder } from '../paths';
import { isRunning } from '../setup/isRunning.mjs';
import type { BuildKind } from './BuildKind';
import { type BuildConstants, buildConstants } from './buildConstants';
import { buildPictures } from './buildPictures';

const folderNames: Record<BuildKind, string> = { local: 'app', development: 'dev', release: 'release' };
const stampName = '.sources';

/**
 * Makes the application folder unless it is up to date, and names it. A failed build leaves the last good one. Entries
 * whose names begin with a dot are not part of the application.
 */
export async function buildApplication(kind: BuildKind, { isAfresh = false } = {}): Promise<string> {
  const folder = join(outFolder, folderNames[kind]);
  const constants = buildConstants(kind);
  const stamp = fingerprint(constants);
  const stampFile = join(folder, stampName);
  if (!isAfresh && existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return folder;

  console.error('Building the application...');
  removeOrphanedDrafts();
  // For example 'app.1234': two builds at once do not write into each other's draft, and
  // removeOrphanedDrafts can read the process id back.
  const draft = `${folder}.${process.pid}`;
  try {
    await fillApplicationFolder(draft, constants);
    writeFileSync(join(draft, stampName), stamp);
    // The old folder goes first because a rename cannot replace a folder that has files in it.
    // This happens only after everything has been built, so an earlier failure leaves it
    // untouched.
    rmSync(folder, { recursive: true, force: true });
    renameSync(draft, folder);
  } finally {
    // After a successful rename there is nothing left here, and 'force' keeps that from being an
    // error.
    rmSync(draft, { recursive: true, force: true });
  }
  return folder;
}

/** A build that is ended by a signal cannot clear its own away. */
function removeOrphanedDrafts(): void {
  for (const name of existsSync(outFolder) ? readdirSync(outFolder) : []) {
    // A finished folder such as 'app' has no number and does not match, so its kind is empty and
    // the next line skips it. 'app.1234' gives 'app' and 1234, and is removed unless that process
    // still runs.
    const [, kindFolder = '', pid] = /^(\w+)\.(\d+)$/.exec(name) ?? [];
    if (!Object.values(folderNames).includes(kindFolder) || isRunning(Number(pid))) continue;
    rmSync(join(outFolder, name), { recursive: true, force: true });
  }
}

async function fillApplicationFolder(folder: string, constants: BuildConstants): Promise<void> {
  // Loaded only now: a start that has nothing to build should not wait for the bundler.
  const { baseConfig, buildBridges, buildHost, buildPages, buildServiceWorker } = await import('./bundles');
  mkdirSync(folder, { recursive: true });
  await asProduction(async () => {
    await buildHost('app/main/main.ts', join(folder, 'main.js'), baseConfig('host', constants));
    await buildBridges(join(folder, 'bridge'), constants);
    await buildPages(join(folder, 'pages'), constants);
    await buildServiceWorker(join(folder, 'pages'), constants);
  });
  await buildPictures(folder);
  cpSync(join(projectFolder, 'assets/images'), join(folder, 'pages/assets/images'), { recursive: true });
  cpSync(join(projectFolder, 'assets/sounds'), join(folder, 'pages/assets/sounds'), { recursive: true });
  cpSync(join(projectFolder, 'assets/release-notes'), folder, { recursive: true });
  // Packages that stay out of the host's bundle are found through this link. 'junction' matters on
  // Windows only, where it needs no special rights.
  symlinkSync(join(projectFolder, 'node_modules'), join(folder, 'node_modules'), 'junction');
  writeFileSync(join(folder, 'package.json'), JSON.stringify(packageRecord(constants), null, 2));
}

/** The test runner sets NODE_ENV to "test", and the bundler would then pick the libraries' development forms. */
async function asProduction(work: () => Promise<void>): Promise<void> {
  const before = process.env.NODE_ENV;
  process.env.NODE_ENV = 'production';
  try {
    await work();
  } finally {
    // Assigning undefined to an environment variable would store the text "undefined", so a
    // variable that was unset has to be deleted.
    if (before === undefined) delete process.env.NODE_ENV;
    else process.env.NODE_ENV = before;
  }
}

function packageRecord({ settings, record }: BuildConstants) {
  return {
    name: project.productName,
    productName: project.productName,
    appId: settings.appId,
    version: record.version,
    buildNumber: process.env.NERLO_BUILD_NUMBER ?? '',
    buildTime: String(record.createBuild),
    desktopBuildType: record.isDev ? 'development' : 'production',
    type: 'module',
    main: 'main.js',
  };
}

/**
 * The build time in the record changes on every call and is left out, or no stamp would ever
 * match. The kind needs no place here, as each has its own folder.
 */
function fingerprint({ settings, keys, record }: BuildConstants): string {
  const hash = createHash('sha256');
  hash.update(JSON.stringify([settings, keys, record.version, process.env.NERLO_BUILD_NUMBER]));
  const sources = ['app', 'assets', 'scripts/build'].flatMap((folder) => filesIn(folder));
  for (const file of [...sources, join(projectFolder, 'package-lock.json')]) {
    // Tests do not enter the application, so editing one causes no rebuild.
    if (/\.test\.tsx?$/.test(file)) continue;
    // Size and modification time stand in for the contents, which spares reading every file. A
    // file saved again without changes therefore still causes a rebuild.
    const { size, mtimeMs } = statSync(file);
    hash.update(`${file} ${size} ${mtimeMs}\n`);
  }
  return hash.digest('hex');
}
