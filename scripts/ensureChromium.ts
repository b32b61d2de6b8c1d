import { findChromium } from '../app/runtime/chromium/engine/findChromium';
import { ensurePrograms } from './systemPackages';

/** The page engine's path, after installing one where none is found. */
export function ensureChromium(): string {
  if (!findChromium()) ensurePrograms({ chromium: 'chromium chromium-sandbox' });
  const path = findChromium();
  if (!path) throw new Error('Chromium was not found. Install it, or name its program in NERLO_CHROMIUM.');
  return path;
}
