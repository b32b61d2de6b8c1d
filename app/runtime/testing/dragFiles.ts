/*
 * Plays the source side of a drag between X windows. It makes a small window of its own, takes the
 * drag selection with it and tells the target that files have entered; the caller then moves with
 * `over` and finishes with `drop`. Meanwhile `hear` passes the target's replies to whoever waits
 * for them, and hands over the list of files when the target asks for it.
 */
import { pathToFileURL } from 'node:url';
import type { XClient } from 'x11';
import { words, type XConnection } from '../chromium/windows/x11/XConnection';

const [SELECTION_REQUEST, SELECTION_NOTIFY, CLIENT_MESSAGE] = [30, 31, 33];
/**
 * The protocol version travels in the top byte of its word, so 5 becomes 0x05000000.
 */
const VERSION = 5 << 24;

/** Takes hold of files as a file manager does, by the protocol of X desktops. The window may copy them or move them. */
export async function dragFiles(x: XConnection, window: number, ...paths: string[]) {
  const atom = (name: string) => x.ask<number>('InternAtom', false, name);
  const [selection, uriList, actions, copy, move] = await Promise.all(
    (['XdndSelection', 'text/uri-list', 'XdndActionList', 'XdndActionCopy', 'XdndActionMove'] as const).map(atom),
  );
  const client: XClient = Reflect.get(x, 'client');
  const source = x.newId();
  const answers = new Map<number, (event: Buffer) => void>();

  const send = (to: number, head: number[], ...body: number[]) =>
    x.tell('SendEvent', to, 0, 0, Buffer.concat([Buffer.from([...head, 0, 0]), words(...body)], 32));
  const tell = async (name: string, ...data: number[]) =>
    send(window, [CLIENT_MESSAGE, 32], window, await atom(name), source, ...data);
  async function ask(name: string, answer: string, ...data: number[]): Promise<Buffer> {
    const type = await atom(answer);
    // Set up before the message goes out, so that a quick answer isn't missed. There is one place
    // for each kind of answer, so two questions that expect the same kind must not overlap.
    const answered = new Promise<Buffer>((resolve) => answers.set(type, resolve));
    await tell(name, ...data);
    return answered;
  }
  function hear({ rawData: event }: { rawData: Buffer }): void {
    const word = (index: number) => event.readUInt32LE(4 * index);
    // The top bit marks an event that another client sent: 161 becomes 33 and is then recognised
    // as a client message.
    const type = event.readUInt8(0) & 0x7f;
    if (type === CLIENT_MESSAGE && word(1) === source) answers.get(word(2))?.(event);
    if (type !== SELECTION_REQUEST || word(2) !== source) return;
    // Words 1 to 6 are time, owner, requestor, selection, target and property. The owner is
    // skipped, and the last three go back unchanged in the reply.
    const [time, , requestor = 0, ...what] = [1, 2, 3, 4, 5, 6].map(word);
    const list = paths.map((path) => `${pathToFileURL(path)}\r\n`).join('');
    // The list has to be in the property before the notice goes out, because the notice is what
    // makes the target read it.
    x.tell('ChangeProperty', 0, requestor, what[2], uriList, 8, Buffer.from(list));
    send(requestor, [SELECTION_NOTIFY, 0], time ?? 0, requestor, ...what);
  }

  client.on('event', hear);
  x.tell('CreateWindow', source, x.root, 0, 0, 1, 1);
  x.tell('ChangeProperty', 0, source, actions, x.atoms.ATOM, 32, words(copy ?? 0, move ?? 0));
  x.tell('SetSelectionOwner', source, selection);
  await tell('XdndEnter', VERSION, uriList ?? 0);
  return {
    /** Holds them over a point of the screen until the window would take them there. */
    async over({ x: left, y: top }: { x: number; y: number }): Promise<void> {
      // Both coordinates share one word, x in the upper half: (100, 132) gives 100 * 65536 + 132 =
      // 6553732.
      const place = (Math.round(left) << 16) | Math.round(top);
      // Bit 0 of the second data word says whether the target would accept. The position is sent
      // again after each refusal, so a target that keeps refusing keeps this waiting.
      while (!((await ask('XdndPosition', 'XdndStatus', 0, place, 0, copy ?? 0)).readUInt32LE(16) & 1));
    },
    /** Lets them go, and tells what the window says that it has done. */
    async drop(): Promise<'copy' | 'move' | 'nothing'> {
      // The third data word names the action that was carried out; zero leads to "nothing". The
      // listener has to stay on until this answer, since the target may fetch the list only after
      // the drop.
      const done = (await ask('XdndDrop', 'XdndFinished', 0, 0)).readUInt32LE(20);
      client.off('event', hear);
      x.tell('DestroyWindow', source);
      return done === copy ? 'copy' : done === move ? 'move' : 'nothing';
    },
  };
}
