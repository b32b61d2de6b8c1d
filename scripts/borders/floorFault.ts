/*
 * Compares two renderer folders by their row in floors.ts, where a higher index means a higher
 * floor. Only imports to a lower row can pass, and those into records and features must also name
 * the folder itself or its index.
 */
import { floors, foldersWithPublicFace } from './floors';

const UPWARD = 'Upward go only bus events, channel requests and injector keys.';

/** Says what is wrong with an import between two places of `app/renderer`, or nothing. */
export function floorFault(file: string, target: string): string | undefined {
  const [from, to] = [folderOf(file), folderOf(target)];
  if (from === to) return undefined;
  // Must precede the comparisons: a missing folder has floor -1, which would otherwise pass as the
  // lowest of all.
  const homeless = [from, to].find((folder) => floorOf(folder) === -1);
  if (homeless) return `${homeless} stands on no floor. Give it one in scripts/borders/floors.ts.`;

  if (floorOf(to) > floorOf(from)) {
    return `${from} lies below ${to}. Move the shared piece down to ${placesOn(floorOf(from))}, or lower. ${UPWARD}`;
  }
  if (floorOf(to) === floorOf(from)) {
    return `${from} and ${to} stand on the same floor. Move the shared piece down to ${placesOn(floorOf(from) - 1)}, or lower.`;
  }
  if (foldersWithPublicFace.has(to) && target.replace(/\/index$/, '') !== `app/renderer/${to}`) {
    return `Import ${to} through its public face, app/renderer/${to}/index.ts.`;
  }
  return undefined;
}

function folderOf(path: string): string {
  // The default inner name makes 'app/renderer/records' and 'app/renderer/records/index.ts' both
  // 'records', whereas 'app/renderer/records/users/a.ts' gives 'records/users'.
  const [, , folder = '', inner = 'index'] = path.split('/');
  return folder === 'records' && !/^index(\.ts)?$/.test(inner) ? `records/${inner}` : folder;
}

function floorOf(folder: string): number {
  return floors.findIndex((floor) => floor.includes(folder));
}

function placesOn(floor: number): string {
  return (floors[floor] ?? []).join(' or ');
}
