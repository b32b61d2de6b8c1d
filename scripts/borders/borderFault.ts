/*
 * Judges one import from the importing file's path and the specifier alone, without reading the
 * disk. The checks run in order and the first that applies answers: development files are exempt,
 * packages go to packageFault, and a relative path is resolved so that the areas at both ends can
 * be compared. Imports between renderer areas, or inside its records, end in floorFault.
 */
import { isBuiltin } from 'node:module';
import { posix } from 'node:path';
import { floorFault } from './floorFault';

/** Says what is wrong with one import and where the code belongs, or nothing. Paths start at the project's root. */
export function borderFault(file: string, specifier: string): string | undefined {
  if (!file.startsWith('app/') || isDevelopmentOnly(file)) return undefined;
  const from = areaOf(file);
  if (specifier.startsWith('/')) return 'Name the file by its path from here, so that its border can be checked.';
  if (!specifier.startsWith('.')) return packageFault(from, specifier);

  const target = posix.join(posix.dirname(file), specifier);
  if (!target.startsWith('app/')) {
    return target.startsWith('assets/') ? undefined : 'The product imports nothing outside app/ and assets/.';
  }
  if (isDevelopmentOnly(target))
    return 'This is for tests and the gallery only. Move what the product needs out of it.';
  const to = areaOf(target);
  // Records have floors of their own inside one area, so records/users importing records/rooms
  // still needs a check. Elsewhere, files of one area import each other freely.
  if (from === to) return from === 'renderer/records' ? floorFault(file, target) : undefined;
  // Has to stand before the next line, which opens app/shared to all the other areas: the runtime
  // may not import even that.
  if (from === 'runtime') return 'The runtime has never heard of the product. Let the host pass in what it needs.';
  if (to === 'shared') return undefined;
  if (from === 'shared') return 'app/shared imports neither side. Move what both need into app/shared.';
  if (from === 'main' || from === 'features') return hostFault(file, target, to);
  if (from === 'bridge') {
    if (to === 'ui' || target.startsWith('app/runtime/api')) return undefined;
    return 'A bridge knows app/shared, app/ui and app/runtime/api. Move what it shares with a page into app/shared.';
  }
  if (to === 'ui') return undefined;
  if (!to.startsWith('renderer/')) {
    return 'A page reaches the host through its bridge only. Declare a message in app/shared.';
  }
  return from === 'ui' ? 'app/ui lies below every page. Move the shared piece down into it.' : floorFault(file, target);
}

export function isDevelopmentOnly(path: string): boolean {
  // The extension is optional because specifiers often omit it, so 'a.test' and 'a.test.ts' both
  // match. Folder names match only whole: 'core/testing/x' does, 'core/testingTools/x' does not.
  return /\.(test|gallery|bench)(\.tsx?)?$|\/(testing|gallery|runtime\/memory)(\/|$)/.test(path);
}

function areaOf(path: string): string {
  // 'app/renderer/chats/a.ts' becomes 'renderer/chats', while 'app/main/shell/a.ts' becomes just
  // 'main'.
  const [, area = '', folder] = path.split('/');
  return area === 'renderer' ? `${area}/${folder}` : area;
}

function packageFault(from: string, specifier: string): string | undefined {
  const isHostSide = from === 'main' || from === 'runtime';
  if (isBuiltin(specifier) && !isHostSide)
    return 'Pages have no Node.js. Ask the host through a message of app/shared.';
  if (/^(x11|@jellybrick\/|@napi-rs\/|devtools-protocol)/.test(specifier) && from !== 'runtime') {
    return 'Only app/runtime touches the engine and the desktop. Add what is missing to app/runtime/api.';
  }
  return undefined;
}

function hostFault(file: string, target: string, to: string): string | undefined {
  if (to === 'features' || target.startsWith('app/runtime/api')) return undefined;
  if (to !== 'runtime') return 'The host never imports a page. Declare a message or a record in app/shared.';
  // Even this file cannot import app/runtime/memory, because borderFault refuses development
  // folders before it gets here.
  if (file === 'app/main/main.ts') return undefined;
  return 'Host services know app/runtime/api only; app/main/main.ts chooses the form behind it.';
}
