/*
 * Finds or draws the pictures for the tray and the main window, and installs them. The setters
 * call the matching create method, which fills in a size and a colour scheme and passes on to
 * `createIcon`. That one prefers a ready logo from disk when there is no badge text, and otherwise
 * has the picture drawn. Platform classes change the result by overriding the create methods,
 * which the setters here pick up by themselves.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { DesktopRuntime, Image } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { ApplicationIconColorScheme } from '../../../shared/logo';
import type { BadgeStyle } from '../../../shared/records';
import { type HostServices, lazyInject, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import { ApplicationIconWithBadge } from '../pictures/ApplicationIconWithBadge';
import type { ImageGenerationService, ImageOptions, Picture } from '../pictures/ImageGenerationService';
import { PLAIN_LOGOS } from '../pictures/pictureFiles';

/**
 * Has no bytes at all. It lets the getters return an image even when no logo matches or its file
 * cannot be read.
 */
export const EMPTY_IMAGE: Image = { png: new Uint8Array() };

/**
 * Size and scheme select the logo; whatever else `ImageOptions` brings is passed along with the
 * finished image.
 */
interface IconLook extends ImageOptions {
  /** In pixels. */
  size: number;
  scheme: ApplicationIconColorScheme;
}

const TRAY_LOOK: IconLook = { size: 64, scheme: ApplicationIconColorScheme.Default };
const WINDOW_LOOK: IconLook = { size: 256, scheme: ApplicationIconColorScheme.Default };

/** Which icon gets which picture, on a desktop with a task bar. An empty text means no badge. */
export abstract class BaseIconStrategy {
  /**
   * Injected on the fields, as the factory creates a strategy with a plain `new` and no arguments.
   */
  @lazyInject(TYPES.Logger) private readonly logger!: Logger;
  @lazyInject(TYPES.Runtime) protected readonly runtime!: DesktopRuntime;
  @lazyInject(TYPES.ImageGenerationService) private readonly images!: ImageGenerationService;
  @lazyInject(TYPES.TrayMenu) private readonly trayMenu!: HostServices['TrayMenu'];
  @lazyInject(TYPES.ApplicationStateService) private readonly state!: HostServices['ApplicationStateService'];

  /**
   * The type is written out because a readonly `true` would be inferred as the literal, and a
   * subclass could then not override it with `false`.
   */
  readonly isSupportsChangingTaskbarIcon: boolean = true;
  readonly isSupportsChangingTrayIcon: boolean = true;

  getDefaultIcon(): Image {
    return this.plainLogo(WINDOW_LOOK) ?? EMPTY_IMAGE;
  }

  getDefaultTrayIcon(): Image {
    return this.plainLogo(TRAY_LOOK) ?? EMPTY_IMAGE;
  }

  /**
   * Another size replaces only the 64 pixels of the tray look; the scheme stays.
   */
  createTrayIcon(text: string, style: BadgeStyle, size = TRAY_LOOK.size): Promise<Image> {
    return this.createIcon(text, style, { ...TRAY_LOOK, size });
  }

  createTaskbarIcon(text: string, style: BadgeStyle, size = WINDOW_LOOK.size): Promise<Image> {
    return this.createIcon(text, style, { ...WINDOW_LOOK, size });
  }

  @loggable({ withArguments: true })
  async setTrayIcon(text: string, style: BadgeStyle): Promise<Image> {
    const icon = await this.createTrayIcon(text, style);
    try {
      this.trayMenu.updateTrayIcon(icon);
    } catch (error) {
      // A desktop without a tray was logged once, and is no news at every message.
      this.logger.debug(String(error));
    }
    // The caller gets the icon even when the tray could not take it.
    return icon;
  }

  @loggable({ withArguments: true })
  async setTaskbarIcon(text: string, style: BadgeStyle): Promise<Image> {
    const icon = await this.createTaskbarIcon(text, style);
    this.state.setMainWindowIcon(icon);
    return icon;
  }

  createNativeImageFromComponent<Props>(picture: Picture<Props>, props: Props, options?: ImageOptions): Promise<Image> {
    return this.images.convertComponentToNativeImage(picture, props, options);
  }

  protected async createIcon(count: string, style: BadgeStyle, look: IconLook): Promise<Image> {
    // What remains in `options` goes to the image service, while size and scheme are properties of
    // the picture itself.
    const { size, scheme, ...options } = look;
    // The text "3" skips the ready logos, which carry no badge. An empty text tries them first,
    // and is drawn as well if none fits or the file cannot be read.
    return (
      (count ? undefined : this.plainLogo(look)) ??
      this.createNativeImageFromComponent(ApplicationIconWithBadge, { count, size, scheme, ...style }, options)
    );
  }

  /** One of the logos that the build has drawn. */
  protected plainLogo({ size, scheme, ...options }: IconLook): Image | undefined {
    // Both values must match exactly; a logo of a near size is not scaled.
    const logo = PLAIN_LOGOS.find((made) => made.size === size && made.scheme === scheme);
    try {
      // Without a match this is undefined and no file is touched. The file is read synchronously,
      // and anew at each call.
      return logo && { png: readFileSync(join(this.runtime.app.folder('app'), logo.file)), ...options };
    } catch (error) {
      // A broken file costs a warning only, as the callers have a fallback for undefined.
      this.logger.warn(`The application's icon cannot be read: ${error}`);
      return undefined;
    }
  }
}
