/*
 * Ties the controls of one audio item to the store of the page's player. Clicks, keys and pointer
 * moves go from the item into the store, and the store's changes come back through one
 * subscription that redraws the items filed under the loaded clip's message id. The same
 * subscription starts the next clip of the playlist when one ends. The constructor registers the
 * item with the bar, the message and the register of controllers, and remove() must undo all
 * three.
 */
import $ from 'jquery';
import { takeFocus } from '../../components/focus';
import { prettifyTime } from '../../core/helpers';
import { LivingRecords } from '../../records/living';
import { isLocalCopy, type MessageModel } from '../../records/messages';
import { AudioPlaylist } from './AudioPlaylist';
import { type SoundPlayerState, SoundPlayerStore } from './SoundPlayerStore';
import { seekByKey } from './seekByKey';
import { type SoundSource, soundSourceOf } from './soundSource';

const HINT_HALF_WIDTH_PX = 15;

const controllers = new LivingRecords<AudioPlayerService>();

/** The one subscription for all items: a tick reaches those of the loaded clip, however many the page holds. */
SoundPlayerStore.subscribe((state: SoundPlayerState, before: SoundPlayerState) => {
  const messageId = state.soundSource?.messageId;
  const earlierId = before.soundSource?.messageId;
  // Items of the clip that was just replaced get one last draw, which puts them back to their full
  // length and an empty bar.
  if (earlierId !== messageId) controllers.tell(earlierId, (controller) => controller.draw());
  controllers.tell(messageId, (controller) => controller.draw());

  // Only the change to ended counts, so later updates of an ended clip start nothing. With no item
  // of the clip left in the page, the row stops here.
  const hasJustEnded = state.isEnded && !before.isEnded && controllers.find(messageId).length > 0;
  const next = hasJustEnded && AudioPlaylist.playNext(messageId);
  if (next) state.play(next);
});

/** The controls of one audio item. It keeps no state of its own, so an item built late looks like all others. */
export class AudioPlayerService {
  private readonly source: SoundSource;
  private readonly $bar: JQuery;

  constructor(
    private readonly element: HTMLElement,
    private readonly message: MessageModel,
  ) {
    this.source = soundSourceOf(message.attributes);
    this.$bar = this.find('.audio-progress-bar')
      .on('mousemove.clip', (event) => this.showHint(event))
      .on('mouseleave.clip', () => this.find('.audio-progress__duration').prop('hidden', true))
      .on('keydown.clip', ({ originalEvent }) => {
        if (this.isSoundActive) seekByKey(originalEvent as KeyboardEvent);
      });
    message.on('destroy', this.handleDeletion, this);
    controllers.file(this, this.source.messageId);
    // An item built while its clip is loaded would otherwise show the full length until the next
    // change of the store.
    if (this.isSoundActive) this.draw();
  }

  get isSoundActive(): boolean {
    return SoundPlayerStore.getState().isSameSound(this.source);
  }

  playMedia(): void {
    SoundPlayerStore.getState().play(this.source);
  }

  pauseAudioMedia(): void {
    SoundPlayerStore.getState().pause();
  }

  pickNewProgress({ currentTarget, clientX }: { currentTarget: Element; clientX: number }): void {
    const { isPlaying, updateTime } = SoundPlayerStore.getState();
    // Playing comes first because the seek works on the loaded clip. One that is only now being
    // loaded has duration 0, so the seek does nothing and it starts from the beginning.
    if (!isPlaying || !this.isSoundActive) this.playMedia();
    updateTime(currentTarget, clientX);
  }

  remove(): void {
    controllers.drop(this);
    this.$bar.off('.clip');
    this.message.off('destroy', this.handleDeletion, this);
  }

  draw(): void {
    const state = SoundPlayerStore.getState();
    // A clip that has ended or failed is drawn like one that was never loaded: play button, total
    // length, 0%.
    const isUnderWay = this.isSoundActive && !state.isEnded && !state.audio?.error;
    const isPlaying = isUnderWay && state.isPlaying;
    const percent = isUnderWay ? state.percent : 0;
    const time = prettifyTime(isUnderWay ? state.currentTime : (this.message.get('file')?.metaData?.totalSeconds ?? 0));

    this.showButton(isPlaying);
    this.find('.js-audio-duration').text(time).toggleClass('media-audios__time--active', isPlaying);
    this.find('.js-audio-progress').css('width', `${percent}%`);
    this.$bar
      .toggleClass('audio-progress-bar--active', isUnderWay)
      .attr({ 'aria-valuenow': Math.round(percent), 'aria-valuetext': time });
  }

  /** The two buttons take turns in one place, and so does the focus. */
  private showButton(isPlaying: boolean): void {
    const [play, pause] = this.find('.media-audios__icon');
    const [shown, other] = isPlaying ? [pause, play] : [play, pause];
    // Most ticks end here, because the right button is already visible.
    if (!shown?.hidden || !other) return;
    // Read before the button is hidden, since a hidden element cannot keep the focus.
    const hadFocus = document.activeElement === other;
    shown.hidden = false;
    other.hidden = true;
    if (hadFocus) takeFocus(shown, { preventScroll: true });
  }

  private showHint({ clientX = 0, target }: JQuery.TriggeredEvent): void {
    const { duration } = SoundPlayerStore.getState();
    const track = this.find('.audio-progress')[0];
    if (!track || !this.isSoundActive || duration === 0 || target.matches('.audio-progress__cursor')) return;
    const { left, width } = track.getBoundingClientRect();
    // With left 100, width 200, duration 60 and the pointer at 150, the hint reads 50 / 200 * 60 =
    // 15 seconds and stands at 50 - 15 = 35px.
    this.find('.audio-progress__duration')
      .text(prettifyTime((Math.max(0, clientX - left) / width) * duration))
      .css('left', clientX - left - HINT_HALF_WIDTH_PX)
      .prop('hidden', false);
  }

  /** A copy that never reached the server ends on a repeat or a cancel, which is no deletion. */
  private handleDeletion(): void {
    if (isLocalCopy(this.message.attributes)) return;
    AudioPlaylist.handleDeleteAudioFromCollection(this.source.messageId);
    // This stops whichever clip is loaded, not just the one of this message.
    SoundPlayerStore.getState().stop();
  }

  private find(selector: string): JQuery {
    return $(this.element).find(selector);
  }
}
