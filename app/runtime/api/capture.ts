import type { Image, Size } from './basics';

export interface CaptureSource {
  /** "screen:N:0" or "window:N:0". */
  id: string;
  name: string;
  /** The display's id as text; empty for a window. */
  displayId: string;
  thumbnail: Image;
}

export type MediaAccessStatus = 'not-determined' | 'granted' | 'denied' | 'restricted' | 'unknown';

export interface Capture {
  /** Thumbnails fit into 150 x 150 unless a size is given; a size of 0 leaves them empty. */
  sources(options: { types: ('screen' | 'window')[]; thumbnailSize?: Size }): Promise<CaptureSource[]>;
  accessStatus(kind: 'microphone' | 'camera' | 'screen'): MediaAccessStatus;
}
