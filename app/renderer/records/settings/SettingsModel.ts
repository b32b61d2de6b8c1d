import Backbone from 'backbone';
import { Theme } from '../../../shared/records';
import { asRecord } from '../../connection/session';
import { isDesktop } from '../../core/device';
import { injector } from '../../core/injector';
import { Attribute, type Stored, StoredModel } from '../../core/mvc';
import { GuiSettings } from './GuiSettings';
import { isNoiseSuppressionSupported, MediaSettings } from './MediaSettings';
import { readStoredSettings } from './storedSettings';
import { type PermissionSource, watchPermissions } from './watchPermissions';

interface SettingsAttributes {
  media: MediaSettings;
  gui: GuiSettings;
  visibility: boolean;
  [section: `visibility:${string}`]: boolean;
}

/**
 * The local choices of everybody who uses this installation. Every read and every save replaces `media` and `gui`:
 * keep no reference to either. A write that fails reaches the `error` of `save`, and what was stored stays.
 */
@StoredModel({
  name: 'ls_settings',
  defaults: () => ({ media: new MediaSettings(), gui: new GuiSettings(), visibility: false }),
})
export class SettingsModel extends Backbone.Model<SettingsAttributes> {
  @Attribute media!: MediaSettings;
  @Attribute gui!: GuiSettings;
  declare stored: Stored['stored'];
  declare update: Stored['update'];

  override parse(stored: unknown): Partial<SettingsAttributes> {
    const { media, gui } = readStoredSettings(stored);
    return { media: new MediaSettings(media), gui: new GuiSettings(gui) };
  }

  override toJSON() {
    return { media: this.media.toJSON(), gui: this.gui.toJSON() };
  }

  /** Until a theme has been saved here, the one in the host's settings holds. From then on the host follows the page. */
  takeThemeOfHost(): void {
    if (readStoredSettings(this.stored()).gui.theme) return;
    // The bridge has put it on the document, as the host said.
    const value = Object.values(Theme).find((theme) => theme === document.documentElement.dataset.theme);
    if (value) this.gui.theme = { value };
  }

  checkNoiseSuppressionSupport(): void {
    const stored = asRecord(this.stored());
    const media = asRecord(stored.media);
    if (media.RNNoiseSuppression !== true || isNoiseSuppressionSupported()) return;
    this.update({ ...stored, media: { ...media, RNNoiseSuppression: false } });
  }

  /** The watch begins when somebody first needs the devices, so that the start does not load them. */
  checkPermissions(): void {
    if (isDesktop) injector.onFirstUse<PermissionSource>('device.provider', watchPermissions);
  }
}
