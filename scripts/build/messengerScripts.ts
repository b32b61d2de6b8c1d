import type { Rolldown } from 'vite-8';
import { MESSENGER } from './messengerFirst';

/** What the first page draws with. */
const LIBRARY = /\/node_modules\/(react|react-dom|scheduler|use-sync-external-store|handlebars|zustand|immer)\//;

function importedFrom(start: readonly string[], context: Rolldown.ChunkingContext): Set<string> {
  const found = new Set(start);
  // A set that grows while it is gone through gives its new members, too.
  for (const id of found) for (const imported of context.getModuleInfo(id)?.importedIds ?? []) found.add(imported);
  return found;
}

/**
 * All that the messenger's start needs, in three scripts: what comes before page storage is enciphered, the libraries, and the
 * messenger itself. The bundler would make one more of whatever a later part uses too, and each that has to be fetched and
 * compiled holds up the start.
 */
export function messengerScripts(): Rolldown.CodeSplittingGroup {
  let entries: readonly string[] | undefined;
  let ofEntry: Set<string>;
  let ofMessenger: Set<string>;
  return {
    debugName: 'messenger',
    includeDependenciesRecursively: false,
    name(id, context) {
      if (!entries) {
        entries = context.getModuleInfo(MESSENGER)?.dynamicImporters ?? [];
        ofEntry = importedFrom(entries, context);
        ofMessenger = importedFrom([MESSENGER], context);
      }
      // Its own script names the others to the document.
      if (entries.includes(id)) return null;
      if (ofEntry.has(id)) return 'startup';
      if (!ofMessenger.has(id)) return null;
      return LIBRARY.test(id) ? 'libraries' : 'messenger';
    },
  };
}
