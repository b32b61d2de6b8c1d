/*
 * Shows a slider and three preview pictures for the badge of one icon, and gets both the pictures
 * and the default size through callbacks in its options. A move of the slider goes through a
 * debounce to `updatePreview`, which shows the loader, waits for the pictures and hands them to
 * `setPreview`. The slider's model comes from the creator of the view, who reads the chosen size
 * from it.
 */
import { debounce } from 'underscore';
import { SliderRangeComponent, type SliderRangeModel } from '../../components/controls/slider';
import { BaseView, View } from '../../components/view';
import { log } from '../../core/logging';
import { Event, ViewChild } from '../../core/mvc';
import template from './BadgeSettingsView.hbs';
import './BadgeSettingsView.css';

/** For counts of one and two digits, and for "99+". */
const PREVIEWS = ['badge-settings-single', 'badge-settings-double', 'badge-settings-over'];
/**
 * Pictures are requested only after the slider has rested this long, so one steady drag asks once
 * and not at every step.
 */
const SLIDER_REST_MS = 500;

interface Options {
  title: string;
  badgeIconSizeModel: SliderRangeModel;
  /** Answers the pictures of the badge at this size, or at the stored one. */
  onSelectIconSizeCallback(percent?: number): Promise<string[]>;
  onSetDefault(): Promise<number>;
}

/** How large the unread badge is on one of the application's icons. It only shows: the section saves. */
@View({ tagName: 'ul', className: 'settings-list__background-list settings-list__block' })
export class BadgeSettingsView extends BaseView<undefined, Options> {
  declare private slider: SliderRangeComponent;
  declare private sliderSlot: string;
  declare private updatePreviewSoon: ReturnType<typeof debounce<(percent: number) => void>>;
  /**
   * The latest request, kept only to be compared with the one whose answer has just come.
   */
  declare private awaited?: Promise<string[]>;
  @ViewChild('.loader-icon') private readonly $loader!: JQuery;
  @ViewChild('.badge-settings__preview') private readonly $previews!: JQuery<HTMLImageElement>;

  initialize(): void {
    this.slider = new SliderRangeComponent({ model: this.options.badgeIconSizeModel });
    this.sliderSlot = `${this.cid}-badge-icon-size-range`;
    this.registerSubview(this.sliderSlot, this.slider);
    this.updatePreviewSoon = debounce((percent: number) => void this.updatePreview(percent), SLIDER_REST_MS);
    this.listenTo(this.slider, 'selected', this.updatePreviewSoon);
  }

  render(): this {
    const { title } = this.options;
    this.$el.attr('aria-label', title).html(template({ title, previews: PREVIEWS, slider: this.sliderSlot }));
    this.renderSubview(this.sliderSlot);
    void this.updatePreview();
    return this;
  }

  togglePreviewVisibility(isLoading: boolean): void {
    // Given `null`, jQuery removes the attribute, which shows the loader.
    this.$loader.attr('hidden', isLoading ? null : '');
    this.$previews.prop('hidden', isLoading);
  }

  setPreview(...sources: string[]): void {
    this.$previews.each((index, image) => {
      // Pictures match images by position. With two sources the third image gets the fallback
      // instead of the word "undefined" as its address.
      image.src = sources[index] ?? '';
    });
    this.togglePreviewVisibility(false);
  }

  @Event('click .js-reset')
  async handleSetDefault(): Promise<void> {
    try {
      // If the default size cannot be had, the slider stays where it was.
      this.slider.manualSetValue(await this.options.onSetDefault());
    } catch (error) {
      log.error('The default size of the badge is not known', error);
    }
  }

  remove(options?: unknown): this {
    // A call still waiting in the debounce would otherwise ask for pictures after the view is
    // gone.
    this.updatePreviewSoon.cancel();
    return super.remove(options);
  }

  /** Of several requests the last one is shown, whichever is answered first. */
  private async updatePreview(percent?: number): Promise<void> {
    this.togglePreviewVisibility(true);
    const request = this.options.onSelectIconSizeCallback(percent);
    this.awaited = request;
    try {
      const sources = await request;
      // With 60 and then 80 requested, a late answer for 60 finds the promise for 80 here and is
      // dropped.
      if (this.awaited === request) this.setPreview(...sources);
    } catch (error) {
      log.error('The badge cannot be previewed', error);
    }
  }
}
