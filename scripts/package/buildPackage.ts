import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { feedFolder } from '../../app/main/services/updates/feedFolder.mjs';
import type { BuildKind } from '../build/BuildKind';
import { buildApplication } from '../build/buildApplication';
import { buildConstants, updateFeedAddress } from '../build/buildConstants';
import { updatePrivateKey } from '../build/updateKeys';
import { outFolder, packagesFolder } from '../paths';
import { layOutPackage } from './layOutPackage';
import { wrapPackage } from './wrapPackage';

/** Makes the Debian package and the signed feed that announces it, and names the package. */
export async function buildPackage(kind: BuildKind): Promise<string> {
  const constants = buildConstants(kind);
  const privateKey = updatePrivateKey(kind, process.env);
  const feedAddress = feedFolder(updateFeedAddress(process.env)).href;
  const architecture = execFileSync('dpkg', ['--print-architecture']).toString().trim();

  // Whatever the user's mask is, every user of the target system must be able to read what is installed.
  process.umask(0o022);
  mkdirSync(outFolder, { recursive: true });
  const workshop = mkdtempSync(join(outFolder, 'package-'));
  try {
    console.error('Building the package...');
    const root = join(workshop, 'root');
    // What others install owes nothing to whatever has been done to an earlier build.
    const builtFolder = await buildApplication(kind, { isAfresh: kind === 'release' });
    await layOutPackage(root, { builtFolder, constants, architecture, feedAddress });
    return await wrapPackage(root, { version: constants.record.version, architecture, privateKey }, packagesFolder);
  } finally {
    rmSync(workshop, { recursive: true, force: true });
  }
}
