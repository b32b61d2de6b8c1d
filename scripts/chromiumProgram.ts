import { findChromium } from '../app/runtime/chromium/engine/findChromium.mjs';

/** The commands install one before they run. */
export function chromiumProgram(): string {
  const path = findChromium();
  if (!path) throw new Error('Chromium was not found. Install it, or name its program in NERLO_CHROMIUM.');
  return path;
}
