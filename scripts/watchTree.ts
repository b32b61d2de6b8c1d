import { type FSWatcher, readdirSync, statSync, watch } from 'node:fs';
import { join, relative } from 'node:path';

/**
 * Tells of every change below a folder, by relative path. It watches the folders one by one: on Linux, Node's own
 * recursive watch loses a file for good once an editor has saved it by renaming another over it.
 */
export function watchTree(root: string, onChange: (file: string) => void): () => void {
  const watchers = new Map<string, FSWatcher>();

  function follow(folder: string): void {
    watchers.get(folder)?.close();
    const watcher = watch(folder, (kind, name) => {
      const path = join(folder, name ?? '');
      try {
        if (kind === 'rename' && statSync(path).isDirectory()) follow(path);
      } catch {
        // It is gone, which is a change like any other.
      }
      onChange(relative(root, path));
    });
    watchers.set(folder, watcher.on('error', watcher.close));
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      if (entry.isDirectory()) follow(join(folder, entry.name));
    }
  }

  follow(root);
  return () => {
    for (const watcher of watchers.values()) watcher.close();
  };
}
