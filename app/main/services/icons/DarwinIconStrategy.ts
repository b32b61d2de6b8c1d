/*
 * Replaces the tray pictures by monochrome ones and sends the badge text to the dock instead of
 * drawing a task bar icon. The inherited `setTrayIcon` still works, since it calls the
 * `createTrayIcon` overridden here.
 */
import type { Image } from '../../../runtime/api';
import { ApplicationIconColorScheme } from '../../../shared/logo';
import type { BadgeStyle } from '../../../shared/records';
import { BaseIconStrategy, EMPTY_IMAGE } from './BaseIconStrategy';

const MENU_BAR_ICON_POINTS = 22;
const scheme = ApplicationIconColorScheme.Monochrome;

/** The menu bar takes a black icon at the display's own scale, and the dock draws its badge itself. */
export class DarwinIconStrategy extends BaseIconStrategy {
  override readonly isSupportsChangingTaskbarIcon = false;

  override getDefaultTrayIcon(): Image {
    // Always the double scale, without asking the display: 22 points make 44 pixels.
    return this.plainLogo({ size: MENU_BAR_ICON_POINTS * 2, scheme, scaleFactor: 2 }) ?? EMPTY_IMAGE;
  }

  override createTrayIcon(text: string, style: BadgeStyle, size?: number): Promise<Image> {
    const { scaleFactor } = this.runtime.displays.primary();
    // At a scale of 2 the default is 22 * 2 = 44 pixels. A size that the caller gives is taken as
    // pixels and not multiplied.
    return this.createIcon(text, style, { size: size ?? MENU_BAR_ICON_POINTS * scaleFactor, scheme, scaleFactor });
  }

  override async createTaskbarIcon(): Promise<Image> {
    return EMPTY_IMAGE;
  }

  override async setTaskbarIcon(text: string): Promise<Image> {
    this.runtime.app.setDockBadge(text);
    return EMPTY_IMAGE;
  }
}
