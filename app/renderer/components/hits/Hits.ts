import { currentWish, takeFocus, type Wish, writeAtCaret, writeOn } from '../focus';

interface HitList<Hit> {
  /** Shows which hit Enter picks, and which no more. */
  mark(hit: Hit, isMarked: boolean): void;
  /** The arrows have moved the mark there. */
  reveal?(hit: Hit): void;
  /**
   * Where arrow down leaves the box for the list: first to the marked hit, and without a text to whatever is listed. The
   * key may have been pressed a while ago.
   */
  enter?(hit?: Hit, wish?: Wish): void;
  /** What Enter does must hold when it is pressed again: whoever is picked already is not taken out. */
  pick(hit: Hit): void;
}

/** Keys that wait for the list that belongs to the text in the box. */
interface Asked {
  box: HTMLInputElement;
  text: string;
  /** Of the arrows. */
  steps: number;
  /** Behind which letter Enter was pressed: the first picks, and the next ones are for what was typed since. */
  enters: number[];
  wish?: Wish;
}

/**
 * Stands between a search box and the list that it searches. Enter picks the marked hit, and a hit is marked only while it
 * answers exactly the text in the box. While that answer is on its way the keys wait for it, unless the user leaves or
 * changes the text. What is typed behind an Enter goes on where that leads to.
 */
export class Hits<Hit = unknown> {
  private typed = '';
  private answered = '';
  private found: readonly Hit[] = [];
  private isComplete = false;
  private isPart = false;
  private marked?: Hit;
  private asked?: Asked;

  constructor(private readonly list: HitList<Hit>) {}

  /** For the box: it searches for nothing else meanwhile. */
  get isAsked(): boolean {
    return this.asked !== undefined;
  }

  /** For the box: the text in it, and nothing once the keyboard has left it. */
  type(text = ''): void {
    const { asked } = this;
    if (asked && (asked.enters.length > 0 ? text.startsWith(asked.text) : text === asked.text)) return;
    this.typed = text.trim();
    this.asked = undefined;
    this.settle();
  }

  /** For the box: the step of an arrow, or none for Enter. Answers whether there is a list for it, or will be. */
  press(box: HTMLInputElement, step: number): boolean {
    const { enter } = this.list;
    if (!this.typed || (enter && step < 0)) {
      // Too short a text is searched for by nobody, and the list does not answer it.
      if (step > 0 && !box.value.trim()) enter?.();
      return false;
    }
    this.asked ??= { box, text: box.value, steps: 0, enters: [] };
    const { asked } = this;
    const { length } = box.value;
    asked.wish = currentWish();
    if (step === 0 && asked.enters.at(-1) !== length) asked.enters.push(length);
    if (asked.enters.length === 0) asked.steps += step;
    this.settle();
    return true;
  }

  /** For the list: what is found for a text so far, and whether that is all. Without one it shows no hits. */
  show(text = '', found: readonly Hit[] = [], isComplete = true): void {
    this.answered = text.trim();
    this.found = found;
    this.isComplete = isComplete;
    this.isPart = false;
    this.settle();
  }

  /**
   * For the list: the same, when a part has failed to come. Whatever was pressed before may mean that, so no hit is marked
   * until an arrow leads there.
   */
  showPart(text: string, found: readonly Hit[]): void {
    this.show(text);
    this.found = found;
    this.isPart = true;
    this.settle();
  }

  private get hits(): readonly Hit[] {
    return this.typed && this.typed === this.answered ? this.found : [];
  }

  private settle(): void {
    const { hits, asked } = this;
    if (this.marked === undefined || !hits.includes(this.marked)) this.mark(this.isPart ? undefined : hits[0]);
    if (!asked || this.typed !== this.answered || (hits.length === 0 && !this.isComplete)) return;
    this.asked = undefined;
    if (asked.steps !== 0 && hits.length > 0) this.move(asked);
    if (this.marked === undefined) this.typed = asked.box.value.trim();
    else if (asked.enters.length > 0) this.pick(this.marked, asked);
  }

  private move({ steps, enters, wish }: Asked): void {
    const { hits, list } = this;
    const place = hits.indexOf(this.marked as Hit) + steps - (list.enter ? 1 : 0);
    const next = hits[Math.max(0, Math.min(place, hits.length - 1))] as Hit;
    this.mark(next);
    list.reveal?.(next);
    if (enters.length === 0) list.enter?.(next, wish);
  }

  private pick(hit: Hit, { box, enters }: Asked): void {
    const rest = enters.map((end, index) => box.value.slice(end, enters[index + 1]));
    const isAhead = rest.some(Boolean);
    if (isAhead) {
      box.setSelectionRange(enters[0] ?? 0, box.value.length);
      writeAtCaret(box, '');
    }
    this.list.pick(hit);
    if (document.activeElement !== box) {
      const text = rest.filter(Boolean).join(' ');
      if (!isAhead || writeOn(text)) return;
      // Nobody can write there, in the history of the calls for instance. Then it is the next name.
      takeFocus(box);
      box.select();
      writeAtCaret(box, text);
      return;
    }
    // The next name takes the place of this one.
    box.select();
    for (const [index, text] of rest.entries()) {
      if (index > 0) box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
      if (text) writeAtCaret(box, text);
    }
  }

  private mark(hit?: Hit): void {
    if (this.marked !== undefined) this.list.mark(this.marked, false);
    this.marked = hit;
    if (hit !== undefined) this.list.mark(hit, true);
  }
}
