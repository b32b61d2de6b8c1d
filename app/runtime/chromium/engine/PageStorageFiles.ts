import { readdirSync, statSync } from 'node:fs';
import { open } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

const LOOK_AGAIN_MS = 10;
/** A busy machine lets the browser stand still for seconds in the middle of its writing. */
const STANDSTILL_LIMIT_MS = 10_000;

/** Where the browser writes page storage, one record behind the other. Follows what comes from its making on. */
export class PageStorageFiles {
  private readonly folder: string;
  /** How far each file has been read. */
  private readonly ends: Map<string, number>;

  constructor(profileFolder: string) {
    this.folder = join(profileFolder, 'Default', 'Local Storage');
    this.ends = new Map(this.sizes());
  }

  /** Settles when the word is there, or when for a long time nothing has come: on a full disk, for instance. */
  async awaitWord(word: string): Promise<void> {
    for (let movedAt = performance.now(); performance.now() - movedAt < STANDSTILL_LIMIT_MS; ) {
      const news = await this.readNews(word.length);
      if (news.some((each) => each.includes(word))) return;
      if (news.length > 0) movedAt = performance.now();
      await pause(LOOK_AGAIN_MS);
    }
  }

  /** The last look may have cut the word in two, so it begins a little before. */
  private readNews(overlap: number): Promise<Buffer[]> {
    const grown = this.sizes().filter(([path, size]) => size > (this.ends.get(path) ?? 0));
    return Promise.all(
      grown.map(async ([path, size]) => {
        const start = Math.max(0, (this.ends.get(path) ?? 0) - overlap);
        this.ends.set(path, size);
        const file = await open(path).catch(() => undefined);
        try {
          return (await file?.read(Buffer.alloc(size - start), 0, size - start, start))?.buffer ?? Buffer.of();
        } finally {
          await file?.close();
        }
      }),
    );
  }

  private sizes(): [path: string, size: number][] {
    try {
      const entries = readdirSync(this.folder, { recursive: true, withFileTypes: true });
      const paths = entries.filter((entry) => entry.isFile()).map(({ parentPath, name }) => join(parentPath, name));
      return paths.map((path) => [path, statSync(path, { throwIfNoEntry: false })?.size ?? 0]);
    } catch {
      // The first record makes the folder.
      return [];
    }
  }
}
