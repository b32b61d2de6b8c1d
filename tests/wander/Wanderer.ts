import type { Dice } from '../../local-server/large-account/Dice';
import type { Deed } from './Deed';
import type { Thing } from './eyes';

/** What would end the walk, or needs another program. */
const LEFT_ALONE = /log ?out|sign out|quit|exit|language|english|русский|restart|reset|update|screen sharing/i;
/** Left alone at first, or no dialog would ever be gone through. */
const WAYS_OUT = /^(cancel|close|back)\b/i;
/** How many steps somebody spends without a chat in sight. */
const PATIENCE = 12;
const SYLLABLES = ['ba', 'ke', 'lo', 'mi', 'nu', 'pa', 're', 'so', 'ti', 'vu'];

/** Chooses what to do next: a press on whatever is in sight, a text, a key or a turn of the wheel. */
export class Wanderer {
  private readonly timesPressed = new Map<string, number>();
  private lastKind?: Thing['kind'];
  private wordCount = 0;
  private stepsAside = 0;

  constructor(private readonly dice: Dice) {}

  choose(inSight: Thing[], window: string): Deed {
    const { dice, lastKind } = this;
    this.lastKind = undefined;
    // Whoever has chosen a chat or a field mostly writes at once.
    if ((lastKind === 'chat' || lastKind === 'field') && dice.below(3) > 0) return this.write();

    const allowed = inSight.filter(({ name }) => !LEFT_ALONE.test(name));
    this.stepsAside = allowed.some(({ kind }) => kind === 'chat') ? 0 : this.stepsAside + 1;
    const waysOut = allowed.filter(({ name }) => WAYS_OUT.test(name));
    if (this.stepsAside > PATIENCE && waysOut.length > 0) return this.press(waysOut, window);
    const things = allowed.filter((thing) => !waysOut.includes(thing) || dice.oneIn(4));
    const entries = things.filter(({ kind }) => kind === 'entry');
    if (entries.length > 0 && lastKind !== 'entry' && !dice.oneIn(3)) return this.press(entries, window);
    if (dice.oneIn(3)) return this.write();
    if (things.length === 0 || dice.oneIn(7)) return this.pressKey();
    const wanted = dice.pick(['chat', 'chat', 'message', 'message', 'field', 'button', 'button'] as const);
    const ofKind = things.filter(({ kind }) => kind === wanted);
    return this.press(ofKind.length > 0 ? ofKind : things, window);
  }

  /** Every second time something that was pressed least. */
  private press(things: Thing[], window: string): Deed {
    const { dice, timesPressed } = this;
    // The days of a calendar are one thing.
    const family = ({ name }: Thing) => name.replace(/\d+/g, '#');
    const times = (thing: Thing) => timesPressed.get(family(thing)) ?? 0;
    const least = Math.min(...things.map(times));
    const thing = dice.pick(dice.oneIn(2) ? things.filter((each) => times(each) === least) : things);
    timesPressed.set(family(thing), times(thing) + 1);
    this.lastKind = thing.kind;
    if (thing.kind === 'chat' && dice.oneIn(5))
      return { does: 'search', chat: thing.name, keyMs: 20 + dice.below(130) };
    const isRight = thing.kind === 'message' ? !dice.oneIn(4) : thing.kind === 'chat' && dice.oneIn(6);
    const secondAfterMs = !isRight && dice.oneIn(8) ? 80 + dice.below(220) : undefined;
    return { does: 'press', thing, window, isRight, secondAfterMs, restMs: dice.below(300) };
  }

  private pressKey(): Deed {
    const { dice } = this;
    const key = dice.pick([
      'wheel',
      'wait',
      'resize',
      'notice',
      'file',
      'Escape',
      'Escape',
      'ArrowUp',
      'Tab',
      'Enter',
      'Space',
    ] as const);
    if (key === 'wheel') return { does: 'wheel', by: dice.below(2000) - 1000 };
    if (key === 'notice') return { does: 'follow a notice' };
    if (key === 'file') return { does: 'drop a file' };
    if (key === 'resize') return { does: 'resize', width: 720 + dice.below(800), height: 540 + dice.below(400) };
    if (key === 'wait') return { does: 'wait', ms: dice.below(3000), isElsewhere: dice.oneIn(2) };
    const times = dice.oneIn(2) ? 1 : 1 + dice.below(5);
    return { does: 'key', key, times, isHeld: dice.oneIn(2), restMs: dice.below(300) };
  }

  /** Words that nobody else writes, so that they can be found again. */
  private write(): Deed {
    const [first, ...others] = [...String(1000 + this.wordCount++)].map((digit) => SYLLABLES[Number(digit)]);
    const text = `${others.join('')} ${first}${others[2]}`;
    return { does: 'write', text, delayMs: 10 + this.dice.below(50), isSent: this.dice.oneIn(2) };
  }
}
