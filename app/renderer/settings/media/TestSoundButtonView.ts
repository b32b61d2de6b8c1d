/*
 * Lets the user hear the chosen output device through an audio element in the view's own markup.
 * The element leads and the model follows: its play and pause events set `playing`, and that
 * change redraws label and icons, so a pause that did not come from the button shows as well. A
 * new `sinkId` moves the same element to the other device.
 */
import type Backbone from 'backbone';
import { BaseView, View } from '../../components/view';
import { attention } from '../../core/attention';
import { log } from '../../core/logging';
import { Event, ListenToModel } from '../../core/mvc';
import { takeSound } from '../../core/sounds';
import { settingsTexts } from '../settingsTexts';
import template from './TestSoundButtonView.hbs';

export interface TestSoundAttributes {
  playing: boolean;
  /** The output device. Without one nothing plays. */
  sinkId?: string;
}

/** Plays a ring tone, over and over, through the chosen output device, until the window is hidden. */
@View({ className: 'settings-list__test-sound' })
export class TestSoundButtonView extends BaseView<Backbone.Model<TestSoundAttributes>> {
  initialize(): void {
    this.listenTo(attention.events, 'change', () => attention.isWindowInSight || this.audioElement?.pause());
  }

  render(): this {
    this.audioElement?.pause();
    this.$el.html(template({}));
    // Comparing with false makes a missing element count as not playing, since undefined is not
    // false.
    const follow = () => this.model.set({ playing: this.audioElement?.paused === false });
    this.$('audio').on('play pause', follow);
    this.showPlaying();
    // Not awaited, so that rendering stays synchronous; a failure is caught and logged inside.
    void this.connectAudioOutput();
    return this;
  }

  get audioElement(): HTMLAudioElement | null {
    return this.el.querySelector('audio');
  }

  @Event('click .settings__link--play')
  toggleSound(event: JQuery.ClickEvent): void {
    event.preventDefault();
    const audio = this.audioElement;
    // Without a device the click ends here, before it could start or pause anything.
    if (!audio || !this.model.get('sinkId')) return;
    if (audio.paused) {
      takeSound(audio);
      audio.play().catch((error) => log.warn('The test sound cannot be played', error));
    } else audio.pause();
  }

  @ListenToModel('change:sinkId')
  async connectAudioOutput(): Promise<void> {
    const sinkId = this.model.get('sinkId');
    if (!sinkId) return;
    try {
      await this.audioElement?.setSinkId(sinkId);
    } catch (error) {
      log.warn('The test sound stays at the output device it had', error);
    }
  }

  @ListenToModel('change:playing')
  showPlaying(): void {
    const isPlaying = Boolean(this.model.get('playing'));
    const label = settingsTexts().t(isPlaying ? 'stopSound' : 'playSound');
    this.$('.settings__link--play').attr({ 'aria-label': label, 'data-melbo-title': label });
    this.$('[data-name="play"]').toggleClass('settings__icon--hidden', isPlaying);
    this.$('[data-name="pause"]').toggleClass('settings__icon--hidden', !isPlaying);
  }

  /** A detached element would play on. */
  remove(options?: unknown): this {
    this.audioElement?.pause();
    return super.remove(options);
  }
}
