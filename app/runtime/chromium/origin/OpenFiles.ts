import { type FileHandle, open, readdir } from 'node:fs/promises';
import { join } from 'node:path';

/**
 * The pages' files, open since the start. An installer that replaces the program while it runs takes their names away,
 * and a page that loads one of its parts only when that is needed would ask for it in vain.
 */
export class OpenFiles {
  private readonly handles = new Map<string, FileHandle>();

  async open(folder: string): Promise<void> {
    const entries = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => []);
    const paths = entries.filter((entry) => entry.isFile()).map(({ parentPath, name }) => join(parentPath, name));
    // The installer may be at work at this very moment, and its own files come and go.
    await Promise.allSettled(paths.map(async (path) => this.handles.set(path, await open(path))));
  }

  get(path: string): FileHandle | undefined {
    return this.handles.get(path);
  }

  close(): void {
    for (const handle of this.handles.values()) void handle.close();
    this.handles.clear();
  }
}
