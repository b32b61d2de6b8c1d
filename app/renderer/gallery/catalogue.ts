/*
 * Maps short names to lazy loaders of the gallery's pages and benchmarks, found by their file
 * endings.
 */
import type { Figure } from '../../shared/Figure';
import type { GalleryPage } from '../../ui/GalleryPage';

type Loaders<T> = Record<string, () => Promise<T>>;

function byName<T>(files: Loaders<T>): Map<string, () => Promise<T>> {
  // Drops the folders and all from the first dot: '../../ui/Button.gallery.tsx' becomes 'Button'.
  // Of equal names the last one stays in the map.
  const named = Object.entries(files).map(([path, load]) => [path.replace(/^.*\/|\..*$/g, ''), load] as const);
  return new Map(named.sort(([a], [b]) => a.localeCompare(b)));
}

export const galleryPages = byName(import.meta.glob<GalleryPage>('../../**/*.gallery.{ts,tsx}', { import: 'default' }));

export const benchmarks = byName(
  import.meta.glob<() => Promise<Figure[]>>('../../**/*.bench.{ts,tsx}', { import: 'default' }),
);
