/*
 * Stores the position, size and maximized state of the main window, and the size and maximized
 * state of an external one, in the settings as window events arrive. Moves and resizes go through
 * a debounced save that reads the bounds only when it runs, while maximizing and unmaximizing are
 * written at once.
 */
import type { AppWindow } from '../../../runtime/api';
import { container, TYPES } from '../container';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import { debounce } from '../timing/debounce';

const QUIET_MS = 1000;

/** One write for each burst of events, and none is lost when the window closes in the middle of one. */
function debouncedSave(window: AppWindow, save: () => void): () => void {
  const saveSoon = debounce(save, QUIET_MS);
  window.on('closing', saveSoon.flush);
  return saveSoon;
}

function rememberMaximized(window: AppWindow, save: (isMaximized: boolean) => void): void {
  window.on('maximize', () => save(true));
  window.on('unmaximize', () => save(false));
}

/** Such a size is the display's, not the user's: saved, it would leave "restore" nothing to go back to. */
function fillsDisplay({ state }: AppWindow): boolean {
  return state.isMaximized || state.isFullScreen;
}

function isOnSavedDisplay(window: AppWindow): boolean {
  const display = container.get(TYPES.Runtime).displays.matching(window.bounds());
  return display.id === container.get(TYPES.ApplicationStateService).activeDisplay.id;
}

export function rememberMainGeometry(window: AppWindow, settings: PersistentStorageService): void {
  // Set by a resize and cleared by each save, so a burst that has only moved the window leaves the
  // stored size alone.
  let wasResized = false;
  const saveSoon = debouncedSave(window, () => {
    const { x, y, width, height } = window.bounds();
    const size = wasResized && !fillsDisplay(window) ? { APP_HEIGHT: height, APP_WIDTH: width } : {};
    wasResized = false;
    // The position is still stored when the window fills a display other than the active one, but
    // without a size. The flag is cleared before this return, so the resize that came with
    // maximizing is not taken for the user's later on.
    if (fillsDisplay(window) && isOnSavedDisplay(window)) return;
    settings.setMultiple({ ...size, APP_POSITION_X: x, APP_POSITION_Y: y });
  });
  window.on('move', saveSoon);
  window.on('resize', () => {
    wasResized = true;
    saveSoon();
  });
  rememberMaximized(window, (isMaximized) => settings.set('APP_MAXIMIZED', isMaximized));
}

export function rememberExternalGeometry(window: AppWindow, settings: PersistentStorageService): void {
  const saveSoon = debouncedSave(window, () => {
    if (fillsDisplay(window)) return;
    const { width, height } = window.bounds();
    settings.setMultiple({ APP_EXTERNAL_WINDOW_WIDTH: width, APP_EXTERNAL_WINDOW_HEIGHT: height });
  });
  window.on('resize', saveSoon);
  rememberMaximized(window, (isMaximized) => settings.set('APP_EXTERNAL_WINDOW_MAXIMIZED', isMaximized));
}
