/*
 * Measures how long the composer takes from a key to the frame that shows it, for texts of
 * different length and a long mention list, then for sending and for leaving a reply. Everything
 * happens in one large group whose thousand messages have been scrolled through before.
 * `pressKeys` works within the page, so its times hold no way between test and app. Typing is
 * judged by its slow keys, the rest by the median.
 */
import { type Figure, median } from '../../app/shared/Figure';
import { openChat } from '../support/chats';
import { historyOf, scrollUpTo } from '../support/history';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';
import { beginWithMessage, messageField } from '../support/writing';

const FRAME_MS = 1000 / 60;
const MESSAGES = 1000;
/** Its largest group then has 1,000 members. */
const ACCOUNT_SIZE = 2500;
const SENTENCE = 'the quick brown fox jumps over example.org ';

/** From each key until its frame is handed over for painting. Pressed as a frame begins, so that no waiting counts. */
function pressKeys(app: RunningApp, keys: string[]): Promise<number[]> {
  return messageField(app).evaluate(async (field, keys) => {
    const times: number[] = [];
    for (const key of keys) {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      const keyCode = { ' ': 32, Backspace: 8 }[key];
      // A scripted key event changes no text by itself, so the edit is made here. `dispatchEvent`
      // gives false when the composer has handled the key and prevented the default, as a browser
      // would then insert nothing either.
      if (field.dispatchEvent(new KeyboardEvent('keydown', { key, keyCode, bubbles: true, cancelable: true }))) {
        document.execCommand(key === 'Backspace' ? 'delete' : 'insertText', false, key);
      }
      await new Promise((resolve) => {
        // Posted from within a frame's callback, the message is delivered as a task of its own,
        // behind the style and layout work of that frame, which the time thus includes.
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = resolve;
        port2.postMessage(null);
      });
      times.push(performance.now() - start);
    }
    return times;
  }, keys);
}

function inFrames(name: string, value: number, limit = 1): Figure {
  return { name, value, unit: 'ms', against: FRAME_MS, limit };
}

async function measureTyping(app: RunningApp, name: string, before: string, keys: string[]): Promise<Figure> {
  await messageField(app).fill(before);
  const times = (await pressKeys(app, keys)).sort((one, other) => one - other);
  // The sentence typed three times has 129 keys. 129 * 0.95 is 122.55, so the time at index 122 is
  // taken, and six are slower or equal. Without any times the figure is NaN.
  return inFrames(`Key to frame, 95 %, ${name}`, times[Math.floor(times.length * 0.95)] ?? Number.NaN);
}

export default function measureComposer(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    const [anna] = server.accounts;
    server.knobs.addLargeAccount(ACCOUNT_SIZE);
    const roomId = server.state.store.value<string>("SELECT id FROM rooms WHERE record LIKE '%All hands%'");
    for (let number = 1; number <= MESSAGES; number++) server.knobs.write(anna.id, `3-${roomId}`, `Line ${number}.`);
    const app = await (await launch()).signIn(anna);
    await openChat(app, 'All hands');
    await scrollUpTo(app, 'Line 1.');
    // The way up has loaded the whole history. Back at the end, the composer is measured with it
    // behind it.
    await historyOf(app).evaluate((list) => list.scrollTo(0, list.scrollHeight));

    const sentence = [...SENTENCE.repeat(3)];
    // Behind the "@", two letters narrow the list and two Backspaces widen it again. After 120
    // keys the field is as it was.
    const narrowing = Array.from({ length: 30 }, () => ['a', 'n', 'Backspace', 'Backspace']).flat();
    const figures = [
      await measureTyping(app, 'short text', '', sentence),
      await measureTyping(app, '4,000 characters', SENTENCE.repeat(94), sentence),
      await measureTyping(app, '4,000 Russian letters', 'съешь ещё булок, '.repeat(236), sentence),
      await measureTyping(app, 'mention list of 1,000', '@', narrowing),
    ];

    const [sends, modeChanges]: [number[], number[]] = [[], []];
    for (let round = 0; round < 11; round++) {
      await messageField(app).fill(`Round ${round}.`);
      // One key gives one time, so the eleven rounds give eleven, and their median is the sixth in
      // order.
      sends.push(...(await pressKeys(app, ['Enter'])));
      await beginWithMessage(app, `Round ${round}.`, 'Reply');
      modeChanges.push(...(await pressKeys(app, ['Escape'])));
    }
    return [
      ...figures,
      inFrames('Enter to the shown copy', median(sends), 2),
      inFrames('A change of mode', median(modeChanges)),
    ];
  });
}
