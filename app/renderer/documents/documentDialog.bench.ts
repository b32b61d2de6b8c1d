/*
 * Times how long the document dialog takes to open, over a run of rounds in one page. Each round
 * opens the dialog, forces layout, notes the time and closes the dialog again. The first round is
 * reported apart from the median, since it also bears the cost of loading.
 */
import { type Figure, median } from '../../shared/Figure';
import { dialogHost } from '../components/popup';
import { ChatModel } from '../records/chats';
import { groupEntry } from '../records/chats/chats.fixture';
import { createDocument } from '.';

const ROUNDS = 30;
/**
 * One frame at 60 Hz, about 16.7 ms, against which both figures are set.
 */
const FRAME_MS = 1000 / 60;

/** Script and layout from the menu's choice until the dialog stands. */
export default async function measureDialog(): Promise<Figure[]> {
  const chat = new ChatModel(groupEntry('Spring release'));
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now();
    await createDocument('TEXT_DOCUMENT', chat);
    // Reading a rectangle makes the browser do the pending layout now, so its cost falls inside
    // the measured time.
    document.body.getBoundingClientRect();
    times.push(performance.now() - start);
    // Waiting for a frame and closing come after the time is noted, so neither counts. Closing
    // keeps the dialogs of earlier rounds from piling up under the next one.
    await new Promise(requestAnimationFrame);
    dialogHost.closeAll();
  }
  // The median takes in the slow first round too, but one outlier among 30 hardly moves it.
  return [
    {
      name: 'The document dialog opens, first time with its loading',
      value: times[0] ?? 0,
      unit: 'ms',
      against: FRAME_MS,
    },
    { name: 'The document dialog opens', value: median(times), unit: 'ms', against: FRAME_MS, limit: 1 },
  ];
}
