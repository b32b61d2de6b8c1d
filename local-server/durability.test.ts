/*
 * Kills a server process repeatedly while messages pour in, and checks that nothing echoed was
 * lost or stored twice. Each round starts a process on the same folder, compares the stored
 * messages with the echoes gathered so far, sends everything from the first message on, and kills
 * the process at a chosen echo.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import { Client, folderForTest, type Json } from './testing';

const ROUNDS = 4;
const MESSAGES_A_ROUND = 300;
const SILENCE_MS = 60_000;

/** How long the whole takes is the machine's affair: `work` fails once it has not called `goOn` for a minute. */
async function whileItGoesOn(work: (goOn: () => void) => Promise<void>): Promise<void> {
  let silence: NodeJS.Timeout | undefined;
  const stalled = new Promise<never>((_resolve, reject) => {
    silence = setTimeout(reject, SILENCE_MS, new Error('Nothing has happened for a minute.'));
  });
  // Each goOn restarts the minute; the timer is cleared at the end, or it would keep running after
  // the work is done.
  await Promise.race([work(() => silence?.refresh()), stalled]).finally(() => clearTimeout(silence));
}

async function startProcess(folder: string) {
  const entry = fileURLToPath(new URL('./testing/serverProcess.ts', import.meta.url));
  const child = fork(entry, [folder], { execArgv: ['--import', 'tsx'] });
  // Listened for from the start, since an exit that comes before the listener would be missed.
  const ended = once(child, 'exit');
  const kill = () => child.kill('SIGKILL');
  onTestFinished(async () => {
    kill();
    await ended;
  });
  const [{ address, roomId, id, newToken }] = await once(child, 'message');
  return { kill, ended, roomID: `3-${roomId}`, anna: await new Client(address, id, newToken).logIn() };
}

/**
 * Vitest takes a timeout of 0 as none; the watch for silence stands in for it.
 */
const NO_LIMIT = 0;

test(
  'every message that was echoed before a kill is there afterwards, once, also when it is sent again',
  () =>
    whileItGoesOn(async (goOn) => {
      const folder = folderForTest();
      const echoed = new Map<string, string>();

      for (let round = 0; round <= ROUNDS; round++) {
        const { anna, roomID, kill, ended } = await startProcess(folder);
        goOn();
        const { messages } = await anna.ask(`GET /message/list/${roomID}/0/new?size=10000`);
        const stored = new Map<string, string>(messages.map(({ localID, _id }: Json) => [localID, _id]));
        // The map keeps one entry for each localID, so a message stored twice would make it
        // smaller than the list.
        expect(stored.size).toBe(messages.length);
        expect([...echoed].filter(([localID, id]) => stored.get(localID) !== id)).toEqual([]);
        // The fifth pass only checks what the fourth kill left behind.
        if (round === ROUNDS) break;

        // Each round repeats the ones before, as a client does that missed its echoes.
        const fatalEcho = `_ ${round * MESSAGES_A_ROUND + Math.floor((Math.random() * MESSAGES_A_ROUND) / 2)}`;
        // In round 2 the fatal echo is one of 600 to 749, the first half of the new messages, so
        // that the kill falls amid the sending.
        anna.on('newmessage', ({ localID, _id }) => {
          goOn();
          echoed.set(localID, _id);
          if (localID === fatalEcho) kill();
        });
        for (let index = 0; index < (round + 1) * MESSAGES_A_ROUND; index++) {
          anna.emitOnly('sendMessage', { type: 1, roomID, localID: `_ ${index}`, message: `Text ${index}` });
        }
        await ended;
      }
      // The last kill comes at index 900 or later; with all before it echoed, that makes at least
      // 901.
      expect(echoed.size).toBeGreaterThan((ROUNDS - 1) * MESSAGES_A_ROUND);
    }),
  NO_LIMIT,
);
