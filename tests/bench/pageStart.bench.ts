/*
 * Compares the app's start, until its chat list is painted, with a start given `emptyStart`. The
 * app signs in once and quits, and is then started seven times in each way. Medians of the two
 * series become the value and the yardstick of both figures, which differ only in the moment they
 * count from.
 */
import { type Figure, median } from '../../app/shared/Figure';
import { emptyStart, type Start, timingStarts } from '../support/paintedStart';
import { World } from '../support/World';

const STARTS = 7;
const TEXT = 'Weekly sync';

export default function measurePageStart(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    server.knobs.addSamples();
    const app = await (await launch()).signIn(server.accounts[0]);
    // The starts below are of this same signed-in app, so its first run has to end first.
    await app.quit();

    const starts: Start[] = [];
    const emptyStarts: Start[] = [];
    await timingStarts(TEXT, async (measure) => {
      // In turns, so that the machine's load weighs on both alike.
      for (let round = 0; round < STARTS; round++) {
        starts.push(await measure(app));
        emptyStarts.push(await measure(app, emptyStart(TEXT)));
      }
    });

    const figure = (name: string, time: keyof Start): Figure => ({
      name,
      value: median(starts.map((start) => start[time])),
      unit: 'ms',
      against: median(emptyStarts.map((start) => start[time])),
    });
    return [
      { ...figure('chat list painted, from the launch', 'sinceLaunchMs'), limit: 2 },
      figure('chat list painted, from the request for its document', 'sinceRequestMs'),
    ];
  });
}
