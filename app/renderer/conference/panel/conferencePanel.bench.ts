/*
 * Measures how long the members panel takes to show a roster, to lose one person and to change one
 * microphone. timePanel builds a new call and panel for each round, so that no round inherits rows
 * from the one before, and returns the medians. The export sets the times for 200 people against
 * those for 12, or against a budget of frames.
 */
import { type Figure, median } from '../../../shared/Figure';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { panelCall, rosterAnswer } from '../testing/panelCall';
import { ConferenceInfoPanelView } from '.';

const FRAME_MS = 1000 / 60;
const ROUNDS = 15;

/** With the layout that the work has caused. */
async function timeMs(work: () => unknown): Promise<number> {
  await new Promise(requestAnimationFrame);
  const start = performance.now();
  await work();
  // Reading a rectangle forces the pending layout now; without it that work would fall after the
  // end of the timing.
  document.body.getBoundingClientRect();
  return performance.now() - start;
}

async function timePanel(count: number) {
  const [showing, leaving, muting]: [number[], number[], number[]] = [[], [], []];
  while (showing.length < ROUNDS) {
    const call = panelCall(0);
    const panel = new ConferenceInfoPanelView(call);
    panel.$el.css({ width: 320, height: 900 }).appendTo('#page');
    panel.render();
    const { roster } = call;
    // The list is redrawn from a timer of 0 ms that the change has started. This timer is started
    // later, so it ends after the redraw.
    const isShown = () => new Promise((resolve) => setTimeout(resolve));
    showing.push(
      await timeMs(() => {
        roster.set(roster.parse(rosterAnswer(count, true)));
        return isShown();
      }),
    );
    leaving.push(
      await timeMs(() => {
        roster.removeParticipant('vera');
        return isShown();
      }),
    );
    // No wait is needed here: the row listens to change:media itself and redraws its marks within
    // the set.
    muting.push(await timeMs(() => roster.getUser('clara')?.set({ media: { audio: 1, video: 0 } })));
    panel.remove();
    call.model.destroy();
  }
  return { showMs: median(showing), leaveMs: median(leaving), muteMs: median(muting) };
}

export default async function measureConferencePanel(): Promise<Figure[]> {
  runServerVersion('1.11.0');
  // The result is dropped. This run warms the code up, so that the run of 12 below does not carry
  // that cost alone.
  await timePanel(12);
  const [few, many] = [await timePanel(12), await timePanel(200)];
  const figure = (name: string, value: number, against: number, limit: number) => {
    return { name, value, unit: 'ms', against, limit };
  };
  return [
    figure("Showing the members panel's answer of 200, against 3 frames", many.showMs, 3 * FRAME_MS, 1),
    figure('Somebody leaves the panel of 200, against 12', many.leaveMs, few.leaveMs, 2),
    figure('Somebody is heard in the panel of 200, against 12', many.muteMs, few.muteMs, 2),
  ];
}
