import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { FEED_FILE, feedFolder, sha512Of, signRelease } from '../../app/main/services/updates/release';
import project from '../../package.json';
import type { BuildKind } from '../build/BuildKind';
import { buildConstants, updateFeedAddress } from '../build/buildConstants';
import { updatePrivateKey } from '../build/updateKeys';
import { outFolder, packagesFolder } from '../paths';
import { layOutPackage } from './layOutPackage';

/** Makes the Debian package and the signed feed that announces it, and names the package. */
export async function buildPackage(kind: BuildKind): Promise<string> {
  const constants = buildConstants(kind);
  const privateKey = updatePrivateKey(kind, process.env);
  const feedAddress = feedFolder(updateFeedAddress(process.env)).href;
  const architecture = execFileSync('dpkg', ['--print-architecture']).toString().trim();
  const { version } = constants.record;
  const file = `${project.name}_${version}_${architecture}.deb`;

  // Whatever the user's mask is, every user of the target system must be able to read what is installed.
  process.umask(0o022);
  mkdirSync(packagesFolder, { recursive: true });
  const workshop = mkdtempSync(join(outFolder, 'package-'));
  try {
    console.error('Building the package...');
    const [root, draft] = [join(workshop, 'root'), join(workshop, file)];
    await layOutPackage(root, { constants, architecture, feedAddress });
    execFileSync('dpkg-deb', ['--root-owner-group', '-Zzstd', '--build', root, draft]);
    const release = { version, file, size: statSync(draft).size, sha512: await sha512Of(draft) };
    writeFileSync(join(workshop, FEED_FILE), `${JSON.stringify(signRelease(release, privateKey), null, 2)}\n`);
    // In this order, so that a folder that is being served never announces a file that it lacks.
    for (const name of [file, FEED_FILE]) renameSync(join(workshop, name), join(packagesFolder, name));
    return join(packagesFolder, file);
  } finally {
    rmSync(workshop, { recursive: true, force: true });
  }
}
