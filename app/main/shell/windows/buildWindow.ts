/*
 * Places and creates the shell's windows, and brings them forward. Size and working area give the
 * bounds, to which the caller's options are added.
 */
import type { AppWindow, Rect, Size, WindowOptions } from '../../../runtime/api';
import { container, TYPES } from '../container';

/** A frameless panel of one size. */
export const FIXED_PANEL = { frame: false, resizable: false, minimizable: false, maximizable: false } as const;

/**
 * A window larger than the area starts at its edge: width 140 in 100 gives an offset of 0, not
 * -20.
 */
export function centredIn(area: Rect, { width, height }: Size): Rect {
  return {
    x: area.x + Math.max(0, Math.round((area.width - width) / 2)),
    y: area.y + Math.max(0, Math.round((area.height - height) / 2)),
    width,
    height,
  };
}

/** A hidden window in the middle of the display that the main window lives on. */
export function buildCentredWindow(size: Size, options: WindowOptions): Promise<AppWindow> {
  const bounds = centredIn(container.get(TYPES.ApplicationStateService).activeWorkingArea, size);
  const icon = container.get(TYPES.IconStrategy).getDefaultIcon();
  // The options are spread last, so a caller can override bounds, icon or painting.
  return container.get(TYPES.Runtime).windows.create({ bounds, icon, paintsUntilShown: true, ...options });
}

export function pageUrl(page: string): string {
  return container.get(TYPES.Runtime).app.pageUrl(page);
}

export function bringToFront(window: AppWindow): void {
  window.show();
  window.focus();
}
