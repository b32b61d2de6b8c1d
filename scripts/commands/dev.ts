import { join } from 'node:path';
import { buildApplication } from '../build/buildApplication';
import { serveGallery } from '../build/serveGallery';
import { openMessenger } from '../openMessenger';
import { projectFolder } from '../paths';
import type { SupervisedHost } from '../SupervisedHost';
import { watchTree } from '../watchTree';

/** Editors write a file in several steps. */
const QUIET_MS = 150;

export default async function dev(): Promise<never> {
  const gallery = await serveGallery('development', { isLive: true });
  console.log(`The gallery is at ${gallery.address}#kit`);
  return openMessenger('development', { accompany: followSources });
}

function followSources(host: SupervisedHost): void {
  const changed: string[] = [];
  let timer: NodeJS.Timeout | undefined;
  let building = Promise.resolve();
  // Not before: what fails the very first start is the machine rather than the code.
  host.once('started', () => Object.assign(host, { outlastsFailures: true }));
  host.on('failed', () => console.error('The messenger has failed; the next saved file starts it again.'));
  watchTree(join(projectFolder, 'app'), (file) => {
    if (/\.test\.tsx?$/.test(file)) return;
    changed.push(file);
    clearTimeout(timer);
    timer = setTimeout(() => {
      building = building.then(() => rebuild(host, changed));
    }, QUIET_MS);
  });
}

/** Takes the files out of `changed` only when the build succeeds: a failed one still owes their restart. */
async function rebuild(host: SupervisedHost, changed: string[]): Promise<void> {
  const count = changed.length;
  if (count === 0) return;
  try {
    await buildApplication('development');
  } catch (error) {
    console.error((error as Error).message);
    return;
  }
  if (changed.splice(0, count).every((file) => /^(renderer|ui)\b/.test(file))) host.reloadPage();
  else host.restart();
}
