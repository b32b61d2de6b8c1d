import type { ReactNode } from 'react';

/** Draws into `place`, or returns components for the gallery to draw there. */
export type GalleryExample = (place: HTMLElement) => ReactNode | Promise<ReactNode> | void | Promise<void>;

/** The default export of a "NAME.gallery" file. */
export interface GalleryPage {
  /** Shown together on one sheet, each under its title. */
  states?: Record<string, GalleryExample>;
  /** For dialogs, menus and whatever else covers the window: each is shown alone. */
  scenes?: Record<string, GalleryExample>;
}
