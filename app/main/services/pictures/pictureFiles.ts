import { ApplicationIconColorScheme } from '../../../shared/logo';

// What the build lays into the application's folder.

export const RENDERER_FILE = 'assets/wasm/index_bg.wasm';
export const REGULAR_FONT_FILE = 'assets/wasm/font/Roboto.ttf';
export const MEDIUM_FONT_FILE = 'assets/wasm/font/Roboto-Medium.ttf';

/** Drawn beforehand: loading the renderer takes a fifth of a second, which no start should wait for. */
export const PLAIN_LOGOS = [
  { file: 'assets/logos/default-256.png', size: 256, scheme: ApplicationIconColorScheme.Default },
  { file: 'assets/logos/default-64.png', size: 64, scheme: ApplicationIconColorScheme.Default },
  { file: 'assets/logos/monochrome-44.png', size: 44, scheme: ApplicationIconColorScheme.Monochrome },
];
