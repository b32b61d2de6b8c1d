import { execFile } from 'node:child_process';
import { mkdirSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { FEED_FILE, sha512Of, signRelease } from '../../app/main/services/updates/release';
import project from '../../package.json';

interface Label {
  version: string;
  architecture: string;
  /** Signs the feed. */
  privateKey: string;
}

/** Makes the Debian package of what `root` holds, and the feed that announces it. Names the package. */
export async function wrapPackage(root: string, label: Label, folder: string): Promise<string> {
  const { version, architecture, privateKey } = label;
  const file = `${project.name}_${version}_${architecture}.deb`;
  const workshop = join(root, '..');
  const draft = join(workshop, file);
  await promisify(execFile)('dpkg-deb', ['--root-owner-group', '-Zzstd', '--build', root, draft]);
  const release = { version, file, size: statSync(draft).size, sha512: await sha512Of(draft) };
  writeFileSync(join(workshop, FEED_FILE), `${JSON.stringify(signRelease(release, privateKey), null, 2)}\n`);
  // In this order, so that a folder that is being served never announces a file that it lacks.
  mkdirSync(folder, { recursive: true });
  for (const name of [file, FEED_FILE]) renameSync(join(workshop, name), join(folder, name));
  return join(folder, file);
}
