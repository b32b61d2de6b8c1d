export enum EffectType {
  Noop = 'noop',
  Bokeh = 'bokeh',
  ChromaKey = 'chromakey',
}

export enum BackgroundType {
  None = 'none',
  /** Shipped with the application. */
  Default = 'default',
  Loaded = 'loaded',
  /** Marks the upload tile, and is never chosen. */
  New = 'new',
}

/** Also the class names that a chat area gives its background. */
export enum BackgroundCoverType {
  Cover = 'settings-list__chat--cover',
  NotCover = 'settings-list__chat--not-cover',
}

/** Drawn in the theme's colour, as a mask. */
export const CHAT_PATTERN = 'assets/images/chat-pattern.svg';

export const CHAT_BACKGROUNDS = [CHAT_PATTERN, 'assets/images/option_1.png', 'assets/images/option_2.png'] as const;

export const CAMERA_BACKGROUNDS = [
  'assets/images/chromakey/chromakey1.jpg',
  'assets/images/chromakey/chromakey2.jpg',
  'assets/images/chromakey/chromakey3.jpg',
] as const;

export const MIN_TRANSPARENCY = 0.2;
