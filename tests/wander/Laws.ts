import { isDeepStrictEqual } from 'node:util';
import type { LocalServer } from '../../local-server';
import { decipher } from '../../local-server/messages/cipher';
import type { RunningApp } from '../support/RunningApp';
import { chatsOf } from './chatsOf';
import type { Fate } from './Fate';
import type { Hands, Written } from './Hands';

type Events = LocalServer['record']['events'];

/** What the server may be asked for only after a press on something that is named so. */
const DEEDS: [deed: RegExp, name: RegExp][] = [
  [/^deleteMessage$|^DELETE .*\/(room|history|callHistory|conference)\b/, /delete|clear|remove|cancel sending/i],
  [/^POST .*\/leave$/, /leave/i],
  [/^POST .*\/notification$/, /mute|notif/i],
  [/^(pinned|pinned_swap|pinMessages|unpinMessage|unpinAllMessages)$/, /pin/i],
  [/^POST .*\/conference$|^conference_(create|answer|repeat_call)$/, /call|answer|join|phone|dial|video|repeat/i],
  [/^set_donotdisturb$/, /disturb/i],
];
const TWINS_MS = 500;
const REPEATS = /redo|send again/i;
/** How long a press may explain what follows. */
const MEMORY_MS = 30_000;
/** A page that answers later stands still. Far above what a busy machine costs. */
const MOST_PATIENCE_MS = 5000;

/** What must hold after each step. A breach begins with the law that it breaks. */
export class Laws {
  private eventsSeen = 0;
  /** Between two steps a long look at everything may lie. */
  private judgedAt = Date.now();
  private readonly sentIds = new Set<string>();

  constructor(
    private readonly server: LocalServer,
    private readonly app: RunningApp,
    private readonly userId: string,
    private readonly hands: Hands,
    private readonly fate: Fate,
  ) {}

  async judge(written?: Written): Promise<string[]> {
    const { page, uncaughtErrors } = this.app;
    const before = Date.now();
    const faults = await page.evaluate(() => notes.faults.splice(0)).catch(() => []);
    const answerMs = Date.now() - before;
    return [
      ...(written ? this.judgeWriting(written) : []),
      ...this.judgeDeeds(),
      ...this.judgeTwins(),
      ...faults.map((fault) => `UNASKED: ${fault}`),
      ...uncaughtErrors.splice(0).map((error) => `ERROR: ${error}`),
      ...((await this.app.button('Sign in').isVisible()) ? ['SESSION: it has ended, though nobody ended it'] : []),
      ...(answerMs > MOST_PATIENCE_MS ? [`FROZEN: the page answered after ${answerMs} ms`] : []),
    ];
  }

  /** Letters stand whole where the writer had every reason to expect them. */
  private judgeWriting({ text, chat, found, after, isCutShort, isAhead }: Written): string[] {
    const place = found.texts.findIndex((each) => each.includes(text));
    const own = chatsOf(this.server, this.userId).filter(({ name }) => name && chat?.startsWith(name));
    // Taken in mid-word out of a group, out of a chat that she has just deleted, or out of a dialog that has gone with its call.
    const hasGone = chat && (this.fate.closedChats.has(chat) || !own.some(({ isListed }) => isListed));
    const isTakenOut = isCutShort || (hasGone && !found.chat);
    if (place < 0 && (isTakenOut || isAhead)) return [];
    if (place < 0) {
      const [first = '', second = ''] = text.split(' ');
      const rest = found.texts.find((each) => each.includes(first.slice(0, 4)) || each.includes(second.slice(-4)));
      return [
        `LETTERS: of "${text}" for ${chat ?? 'a field'} there is ${rest ? `only "${rest.slice(-40)}"` : 'nothing'}, after ${after}`,
      ];
    }
    // Some rows tell more than the name, and a group may just have got another one.
    if (!chat || own.length === 0 || place > 0 || found.isComment || chat.startsWith(found.chat)) return [];
    return [`LETTERS: "${text}" for ${chat} stands in the field of ${found.chat}, after ${after}`];
  }

  private judgeDeeds(): string[] {
    const { events, connections } = this.server.record;
    const isOwn = ({ from, connection }: Events[number]) =>
      from === 'client' && connections[connection]?.userId === this.userId;
    // A deletion leaves anew when its line was lost soon after it.
    const deletions = events.slice(0, this.eventsSeen).filter(({ name }) => name === 'deleteMessage');
    const isRepeat = (event: Events[number]) =>
      deletions.some(({ payload }) => isDeepStrictEqual(payload, event.payload));
    const sent = events.slice(this.eventsSeen).filter((event) => isOwn(event) && !isRepeat(event));
    this.eventsSeen = events.length;
    const deeds = [...sent.map(({ name }) => name), ...this.hands.requests.splice(0)];
    const recent = this.hands.presses.filter(({ at }) => at > this.judgedAt - MEMORY_MS);
    this.judgedAt = Date.now();
    return [
      ...this.judgeRepeats(sent),
      ...DEEDS.flatMap(([deed, name]) =>
        deeds.filter((each) => deed.test(each) && !recent.some((press) => name.test(press.name))),
      ).map((deed) => `UNASKED: ${deed}, though nothing of that name was pressed`),
    ];
  }

  /** One press makes one thing, however often it is felt. */
  private judgeTwins(): string[] {
    const { made } = this.hands;
    const twins = made.filter(({ deed, body, at }, index) =>
      made.slice(0, index).some((each) => each.deed === deed && each.body === body && at - each.at < TWINS_MS),
    );
    made.splice(0, made.length - 1);
    return twins.map(({ deed }) => `DOUBLED: ${deed} was carried out twice at once`);
  }

  /** Other servers than this one would take a message that comes a second time for a new one. */
  private judgeRepeats(sent: Events): string[] {
    const { events } = this.server.record;
    const messages = sent.filter(({ name }) => name === 'sendMessage' || name === 'forwardMessage');
    return messages.flatMap((event) =>
      [Object(event.payload).localID].flat().flatMap((localID: string) => {
        const isFirst = !this.sentIds.has(localID);
        this.sentIds.add(localID);
        if (isFirst || this.hands.presses.some((press) => REPEATS.test(press.name))) return [];
        const echoes = events.filter(
          ({ name, payload }) => name === 'newmessage' && Object(payload).localID === localID,
        );
        // A start asks whether what page storage still holds has arrived.
        if (echoes.every((echo) => events.indexOf(echo) > events.indexOf(event))) return [];
        const text = decipher(String(Object(event.payload).message ?? ''));
        return [`REPEATED: ${event.name} "${text}" (${localID}) has left again, though nobody asked for it`];
      }),
    );
  }
}
