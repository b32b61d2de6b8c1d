/*
 * Times how long the grid and the sound views take over joins, departures, mutes and page turns in
 * calls of 12, 50 and 200 people. `measureCall` builds one call, repeats each event for a number
 * of rounds and keeps the medians; `measureTiles` runs it for each size and turns the medians into
 * figures with limits.
 */
import { type Figure, median } from '../../../shared/Figure';
import { ConferenceService } from '../../call-engine';
import { type SampleParticipant, sampleCall } from '../testing/sampleCall';
import { ConferenceParticipantsView } from './ConferenceParticipantsView';
import { ConferenceAudioView } from './sound/ConferenceAudioView';

const ROUNDS = 15;
const FRAME_MS = 1000 / 60;

/** A moderated call, where whoever falls silent also loses the tile. The media engine's own work is not in it. */
async function measureCall(size: number) {
  // The user is one of the `size` people, hence one less. Everybody sends sound, so everybody
  // starts with a place on the pages.
  const call = sampleCall(size - 1, { audio: true }, { callType: 'conference' });
  const { conference, members, state, people, join, leave, send } = call;
  const sound = new ConferenceAudioView({ conference, members, state });
  document.body.append(sound.render().el);
  const grid = new ConferenceParticipantsView(call.gridOptions);
  grid.$el.css({ width: 1200, height: 800 }).appendTo('#page');
  grid.render();

  async function timeMs(work: () => unknown): Promise<number> {
    await new Promise(requestAnimationFrame);
    // As after a pause: the render belongs to the event.
    Reflect.get(grid, 'showParticipantsOnPage').cancel();
    // With the throttle reset, the next event renders at once and within `work`. Only this
    // synchronous part is timed, not the layout and painting after it.
    const start = performance.now();
    work();
    return performance.now() - start;
  }

  const times = { join: [] as number[], leave: [] as number[], mute: [] as number[], turn: [] as number[] };
  const somebody = people[5] as SampleParticipant;
  for (let round = 0; round < ROUNDS; round++) {
    let newcomer: SampleParticipant | undefined;
    times.join.push(await timeMs(() => (newcomer = join())));
    times.leave.push(await timeMs(() => newcomer && leave(newcomer)));
    times.mute.push(await timeMs(() => send(somebody, { audio: false })));
    // Not timed: it gives the muted person their place back, so that each round starts from the
    // same call.
    send(somebody, { audio: true });
    // With 12 people there is no second page: a start of 12 settles back to 0. Only the turn among
    // 200 is reported.
    times.turn.push(await timeMs(() => grid.renderNextPage()));
    grid.renderPrevPage();
  }
  // The first person to fall silent causes a render, and the others fall into its pause. While the
  // loop is shorter than that pause, the second render stays outside the time.
  const muteAllMs = await timeMs(() => {
    for (const person of people) send(person, { audio: false });
  });
  // The grid listens on the shared app channel, so one that was left standing would also react to
  // the next call's events.
  grid.remove();
  sound.remove();
  conference.destroy();
  return {
    join: median(times.join),
    leave: median(times.leave),
    mute: median(times.mute),
    turn: median(times.turn),
    muteAllMs,
  };
}

export default async function measureTiles(): Promise<Figure[]> {
  Object.assign(ConferenceService, { getParticipantsInfo: () => {} });
  // The result is dropped. The first run also pays for code that has never run before, which would
  // inflate the figures for 12 people that the others are held against.
  await measureCall(12);
  const [few, some, many] = [await measureCall(12), await measureCall(50), await measureCall(200)];
  // A page has at most 12 tiles whatever the size of the call, so the time of one event should
  // hardly grow with the number of people.
  const events = (['join', 'leave', 'mute'] as const).flatMap((name): Figure[] => [
    { name: `One ${name}, 50 people against 12`, value: some[name], unit: 'ms', against: few[name], limit: 2 },
    { name: `One ${name}, 200 people against 12`, value: many[name], unit: 'ms', against: few[name], limit: 2 },
    { name: `One ${name}, 200 people against 2 ms`, value: many[name], unit: 'ms', against: 2, limit: 1 },
  ]);
  return [
    ...events,
    { name: 'A page turn, against a frame', value: many.turn, unit: 'ms', against: FRAME_MS, limit: 1 },
    { name: '200 microphones off, against a frame', value: many.muteAllMs, unit: 'ms', against: FRAME_MS, limit: 3 },
  ];
}
