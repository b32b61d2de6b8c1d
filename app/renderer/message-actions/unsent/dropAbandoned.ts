import { currentOwner } from '../../connection/socket';
import { LocalStorageAbsentOwners } from '../../core/consts';
import { localStorageManager } from '../../core/storage';
import { keptFiles } from './keptFiles';

const ABANDONED_MS = 180 * 24 * 60 * 60 * 1000;

/**
 * The files of users who do not come back would fill the disk for good. They go when others have signed in here for half
 * a year, and their own sender never: each of the sender's sign-ins begins the time anew.
 */
export async function dropAbandoned(): Promise<void> {
  const present = currentOwner();
  const others = (await keptFiles.owners()).filter(({ owner }) => owner !== present);
  const known = localStorageManager.getRecord<Record<string, number>>(LocalStorageAbsentOwners) ?? {};
  if (!present || (others.length === 0 && Object.keys(known).length === 0)) return;
  const absentSince = Object.fromEntries(others.map(({ owner }) => [owner, known[String(owner)] ?? Date.now()]));
  localStorageManager.setAsJson(LocalStorageAbsentOwners, absentSince);
  const abandoned = others.filter(({ owner }) => Date.now() - Number(absentSince[String(owner)]) > ABANDONED_MS);
  await Promise.all(abandoned.map(({ localID }) => keptFiles.remove(localID)));
}
