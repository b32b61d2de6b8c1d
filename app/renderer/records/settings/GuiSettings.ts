/*
 * Holds the look that the user has chosen: theme, chat background, its fit and its transparency.
 * The model stores only which background is meant, while the content of uploaded pictures comes
 * from the shared resources. Applying it sends the theme to the host and the document, and the
 * picture to the style variables of the page.
 */
import Backbone from 'backbone';
import { IpcEntryEvent } from '../../../shared/channels/names';
import { Theme } from '../../../shared/records';
import { getHostBridge, hostIpc } from '../../core/host';
import { Attribute, Inject, Model } from '../../core/mvc';
import { ChatPicture, type ThemeBackground } from './ChatPicture';
import { BackgroundCoverType, BackgroundType } from './enumerations';
import type { Pictures, ResourcesModel } from './ResourcesModel';
import type { GuiAttributes } from './storedSettings';

/**
 * Lives outside the model because each read or save makes a new `GuiSettings`. The object address
 * of the former upload is thus still known and can be given back when another picture is shown.
 */
const pagePicture = new ChatPicture(document.documentElement);

/** What concerns uploaded pictures is complete only after `fetch` of the resources has ended. */
@Model({
  defaults: (): Required<GuiAttributes> => ({
    theme: { value: Theme.Classic },
    themeBackground: { type: BackgroundType.None },
    backgroundCover: { value: BackgroundCoverType.NotCover },
    transparency: { value: 1 },
  }),
})
export class GuiSettings extends Backbone.Model<GuiAttributes> {
  @Attribute theme!: { value: Theme };
  @Attribute themeBackground!: ThemeBackground;
  @Attribute backgroundCover!: { value: BackgroundCoverType };
  @Attribute transparency!: { value: number };
  @Inject('resources.model') private readonly resources!: ResourcesModel;

  backgroundTheme(): string | undefined {
    // Undefined for a shipped picture, for an unknown id and while the pictures have not been
    // read.
    return this.resources.source('backgroundTheme', this.themeBackground.background);
  }

  listBackgrounds(): Pictures {
    return this.resources.backgroundTheme.toJSON();
  }

  loadedBackgrounds(): ThemeBackground[] {
    // Keeps the order of the map, which is that of uploading.
    return Object.keys(this.listBackgrounds()).map((background) => ({ type: BackgroundType.Loaded, background }));
  }

  saveBackgrounds(pictures: Pictures): Promise<void> {
    return this.resources.replace('backgroundTheme', pictures);
  }

  /** The host's own small pages and the title bar follow. Fit and transparency are applied by each chat area. */
  applyThemeVariables(): void {
    hostIpc.send(IpcEntryEvent.setInitialTheme, this.theme.value);
    document.documentElement.dataset.theme = this.theme.value;
    this.applyChatPicture();
    getHostBridge()?.renderTopBar();
  }

  applyChatPicture(): void {
    // An uploaded background without a source shows no picture, so this has to run again once the
    // resources are there.
    pagePicture.show(this.themeBackground, this.backgroundTheme());
  }
}
