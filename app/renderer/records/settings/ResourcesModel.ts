import Backbone from 'backbone';
import { log } from '../../core/logging';
import { type NewPicture, pictureStore, type StoredPicture } from './pictureStore';

/** Data URLs by picture id, in the order of uploading. */
export type Pictures = Record<string, string>;

const MAPS = ['backgroundTheme', 'backgroundChromaKey'] as const;

type PictureMapName = (typeof MAPS)[number];

/**
 * The pictures that the user has uploaded, as a copy in memory that is complete once `fetch` has ended.
 * Only what changed is written, and a picture that was never read is never erased.
 */
export class ResourcesModel {
  readonly backgroundTheme = new Backbone.Model<Pictures>();
  readonly backgroundChromaKey = new Backbone.Model<Pictures>();
  private stored: StoredPicture[] = [];
  private reading?: Promise<void>;
  private waitingSaves = 0;
  private lastWrite: Promise<unknown> = Promise.resolve();

  /** Reads once; whoever needs the pictures waits for this. It never fails: pictures that cannot be read are absent. */
  fetch(): Promise<void> {
    this.reading ??= pictureStore.readAll().then(
      (stored) => {
        this.stored = stored;
        for (const map of MAPS) this.fill(map, { ...this.storedPictures(map), ...this[map].toJSON() });
      },
      (error) => log.error('The uploaded pictures could not be read', error),
    );
    return this.reading;
  }

  /** When it fails, the maps are again what is stored. */
  save(): Promise<void> {
    this.waitingSaves++;
    const write = this.lastWrite.then(() => this.fetch()).then(() => this.writeChanges());
    this.lastWrite = write.catch((error) => log.error('The uploaded pictures could not be saved', error));
    return write;
  }

  source(map: PictureMapName, id = ''): string | undefined {
    return Object.hasOwn(this[map].attributes, id) ? this[map].get(id) : undefined;
  }

  replace(map: PictureMapName, pictures: Pictures, options?: Backbone.ModelSetOptions): Promise<void> {
    this.fill(map, pictures, options);
    return this.save();
  }

  private fill(map: PictureMapName, pictures: Pictures, options?: Backbone.ModelSetOptions): void {
    this[map].clear({ silent: true }).set(pictures, options);
  }

  private storedPictures(name: PictureMapName): Pictures {
    return Object.fromEntries(this.stored.filter(({ map }) => map === name).map(({ id, source }) => [id, source]));
  }

  private async writeChanges(): Promise<void> {
    this.waitingSaves--;
    const wanted = MAPS.flatMap((map) =>
      Object.entries(this[map].toJSON() as Pictures).map(([id, source]) => ({ map, id, source })),
    );
    const added = wanted.filter((picture) => !holds(this.stored, picture));
    const removed = this.stored.filter((picture) => !holds(wanted, picture));
    if (added.length + removed.length === 0) return;
    try {
      const written = await pictureStore.change(added, removed);
      this.stored = [...this.stored.filter((picture) => !removed.includes(picture)), ...written];
    } catch (error) {
      // A save that still waits needs the maps as its caller left them.
      if (this.waitingSaves === 0) for (const map of MAPS) this.fill(map, this.storedPictures(map));
      throw error;
    }
  }
}

function holds(pictures: NewPicture[], { map, id, source }: NewPicture): boolean {
  return pictures.some((other) => other.map === map && other.id === id && other.source === source);
}
