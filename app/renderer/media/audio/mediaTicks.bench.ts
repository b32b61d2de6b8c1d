/*
 * Measures what one playback tick costs in script with many audio items in the page and with a
 * single one. The cost should hardly grow, because a tick is meant to redraw only the items of the
 * loaded clip.
 */
import { type Figure, median } from '../../../shared/Figure';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { MessageModel } from '../../records/messages';
import { messageAt, withFile } from '../../records/messages/messages.fixture';
import { MediaMessageView, SoundPlayerStore, soundSourceOf } from '..';

const ROUNDS = 7;
const READINGS_A_ROUND = 15;
const TICKS = 500;
const MANY = 500;

const clipAt = (minute: number) => messageAt(minute, withFile('audio/mpeg'));

/** Milliseconds of script for one tick of the first of so many clips. A single reading is at the mercy of the machine. */
function timeTick(count: number): number[] {
  const items = Array.from({ length: count }, (_, minute) => {
    const model = new MessageModel(clipAt(minute));
    return new MediaMessageView({ model, mediaType: CHAT_MEDIA_TYPES.AUDIO }).render();
  });
  document.body.append(...items.map(({ el }) => el));
  // State is set without an audio element, so no real playback disturbs the timing. Only the item
  // of minute 0 belongs to this clip.
  SoundPlayerStore.setState({ soundSource: soundSourceOf(clipAt(0)), isPlaying: true, duration: TICKS });

  const readings = Array.from({ length: READINGS_A_ROUND }, () => {
    const start = performance.now();
    for (let tick = 0; tick < TICKS; tick++)
      SoundPlayerStore.setState({ currentTime: tick, percent: (tick / TICKS) * 100 });
    return (performance.now() - start) / TICKS;
  });

  SoundPlayerStore.setState(SoundPlayerStore.getInitialState());
  for (const item of items) item.remove().model.release();
  return readings;
}

export default function measureTicks(): Figure[] {
  // Both sizes are timed in every round, so a slow spell of the machine weighs on both. Each
  // median is taken from 7 * 15 = 105 readings.
  const rounds = Array.from({ length: ROUNDS }, () => ({ one: timeTick(1), many: timeTick(MANY) }));
  return [
    {
      name: `A playing tick with ${MANY} clips in the page, against one`,
      value: median(rounds.flatMap(({ many }) => many)),
      unit: 'ms',
      against: median(rounds.flatMap(({ one }) => one)),
      limit: 1.5,
    },
  ];
}
