import Backbone from 'backbone';
import { isEqual } from 'underscore';
import type { Theme } from '../../../shared/records';
import { RadioComponent, RadioInputModel } from '../../components/controls/radio';
import { SelectInputModel } from '../../components/controls/select';
import { SliderRangeComponent, SliderRangeModel } from '../../components/controls/slider';
import { BaseView, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import {
  BackgroundCoverType,
  BackgroundType,
  CHAT_BACKGROUNDS,
  type GuiAttributes,
  GuiSettings,
  type Pictures,
  type ThemeBackground,
} from '../../records/settings';
import { saveWithPictures } from '../saveSettings';
import { BackgroundListView } from './BackgroundListView';
import { ChatPreviewView } from './ChatPreviewView';
import template from './SettingsGUIView.hbs';
import { ThemesListView } from './ThemesListView';
import './SettingsGUIView.css';

type Cover = NonNullable<GuiAttributes['backgroundCover']>;

const NO_PICTURE: ThemeBackground = { type: BackgroundType.None };
const SHIPPED: ThemeBackground[] = CHAT_BACKGROUNDS.map((background) => ({ type: BackgroundType.Default, background }));

/** Theme and chat background. Only the preview follows the choices until `save`. */
@View({ className: 'settings-list__block settings-interface' })
export class SettingsGUIView extends BaseView<undefined> {
  declare private gui: GuiSettings;
  declare private backgroundStore: Pictures;
  declare private backgrounds: SelectInputModel<ThemeBackground>;

  initialize(): void {
    this.gui = new GuiSettings({ ...injector.get('settings.model').gui.attributes });
    this.backgroundStore = {};
    const findUpload = (id = '') => this.backgroundStore[id];
    this.registerSubview('preview', new ChatPreviewView({ model: this.gui, findUpload }));
    this.addThemes();
    this.addBackgrounds();
    this.addTransparency();
    this.addCover();
  }

  render(): this {
    this.$el.html(template());
    for (const name of (this.subviews as Map<string, unknown>).keys()) this.renderSubview(name);
    void this.showUploads();
    return this;
  }

  get reading(): Promise<void> | undefined {
    return this.getSubview<BackgroundListView>('background-list')?.reading;
  }

  save(): void {
    const { gui } = injector.get('settings.model');
    const { themeBackground } = gui;
    gui.set(this.gui.attributes);
    saveWithPictures(gui.saveBackgrounds(this.backgroundStore), () => takePictureBack(themeBackground));
  }

  /** Something may have been uploaded before the stored pictures have been read. */
  private async showUploads(): Promise<void> {
    await injector.get('resources.model').fetch();
    this.backgroundStore = { ...this.gui.listBackgrounds(), ...this.backgroundStore };
    const uploads = Object.keys(this.backgroundStore);
    this.backgrounds.items = [
      NO_PICTURE,
      ...SHIPPED,
      ...uploads.map((background) => ({ type: BackgroundType.Loaded, background })),
    ];
    this.gui.trigger('change');
  }

  private addThemes(): void {
    const themes = new ThemesListView({ model: new Backbone.Model({ value: this.gui.theme.value }) });
    this.registerSubview('themes-list', themes);
    this.listenTo(themes, 'selected', (value: Theme) => {
      this.gui.theme = { value };
    });
  }

  private addBackgrounds(): void {
    this.backgrounds = new SelectInputModel<ThemeBackground>({
      items: [NO_PICTURE, ...SHIPPED],
      value: this.gui.themeBackground,
      displayFn: ({ type }) => type,
      compareWith: isEqual,
      valueFn: ({ type, background = '' }) => ({
        type,
        background: type === BackgroundType.Loaded ? this.backgroundStore[background] : background,
      }),
    });
    const list = new BackgroundListView({ model: this.backgrounds });
    this.registerSubview('background-list', list);
    this.listenTo(list, {
      selected: (background: ThemeBackground) => {
        this.gui.themeBackground = background;
      },
      'upload:background': ({ id, base64 }: { id: string; base64: string }) => {
        this.backgroundStore[id] = base64;
      },
      'remove:background': (id: string) => delete this.backgroundStore[id],
    });
  }

  private addTransparency(): void {
    const slider = new SliderRangeComponent({
      model: new SliderRangeModel({
        title: localizationManager.get('transparency'),
        min: 20,
        value: Math.round(this.gui.transparency.value * 100),
      }),
    });
    this.registerSubview('range-transparency', slider);
    this.listenTo(slider, 'selected', (percent: number) => {
      this.gui.transparency = { value: percent / 100 };
    });
  }

  private addCover(): void {
    const covers = new RadioComponent<Cover>({
      model: new RadioInputModel<Cover>({
        items: [
          { viewValue: localizationManager.get('to-tile-the-background'), value: BackgroundCoverType.NotCover },
          { viewValue: localizationManager.get('fit-to-the-screen-size'), value: BackgroundCoverType.Cover },
        ],
        value: this.gui.backgroundCover,
        displayFn: ({ viewValue }) => viewValue,
        compareWith: (one, other) => one.value === other.value,
        isHorizontally: true,
      }),
    });
    this.registerSubview('radio-background', covers);
    this.listenTo(covers, 'selected', (cover: Cover) => {
      this.gui.backgroundCover = cover;
    });
  }
}

/** The chats would show no picture where one could not be stored. */
function takePictureBack(before: ThemeBackground): boolean {
  const { gui } = injector.get('settings.model');
  const isLost = gui.themeBackground.type === BackgroundType.Loaded && !gui.backgroundTheme();
  if (isLost) gui.themeBackground = before;
  return isLost;
}
