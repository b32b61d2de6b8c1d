interface HitList<Hit> {
  /** Shows which hit Enter picks, and which no more. */
  mark(hit: Hit, isMarked: boolean): void;
  /** The arrows have moved the mark there. */
  reveal?(hit: Hit): void;
  /** What Enter does must hold when it is pressed again: whoever is picked already is not taken out. */
  pick(hit: Hit): void;
}

/**
 * Stands between a search box and the list that it searches. Enter picks the marked hit, and a hit is marked only while it
 * answers exactly the text in the box. While that answer is on its way Enter waits for it, unless the user types on or leaves.
 */
export class Hits<Hit = unknown> {
  private typed = '';
  private answered = '';
  private found: readonly Hit[] = [];
  private isComplete = false;
  private marked?: Hit;
  /** Enter was pressed here, and has picked nothing yet. */
  private asking?: HTMLInputElement;

  constructor(private readonly list: HitList<Hit>) {}

  /** For the box: the text in it, and nothing once the keyboard has left it. */
  type(text = ''): void {
    this.typed = text.trim();
    this.asking = undefined;
    this.settle();
  }

  /** For the box: the arrows. Answers whether there are hits to move among. */
  move(step: number): boolean {
    const { hits } = this;
    const next = hits[hits.indexOf(this.marked as Hit) + step];
    if (next !== undefined) {
      this.mark(next);
      this.list.reveal?.(next);
    }
    return hits.length > 0;
  }

  /** For the box: Enter. */
  pick(box: HTMLInputElement): void {
    this.asking = box;
    this.settle();
  }

  /** For the list: what is found for a text so far, and whether that is all. Without one it shows no hits. */
  show(text = '', found: readonly Hit[] = [], isComplete = true): void {
    this.answered = text.trim();
    this.found = found;
    this.isComplete = isComplete;
    this.settle();
  }

  private get hits(): readonly Hit[] {
    return this.typed && this.typed === this.answered ? this.found : [];
  }

  private settle(): void {
    const { hits, asking } = this;
    if (this.marked === undefined || !hits.includes(this.marked)) this.mark(hits[0]);
    if (!asking || this.typed !== this.answered || (hits.length === 0 && !this.isComplete)) return;
    this.asking = undefined;
    if (this.marked === undefined) return;
    this.list.pick(this.marked);
    // The next name takes the place of this one.
    if (document.activeElement === asking) asking.select();
  }

  private mark(hit?: Hit): void {
    if (this.marked !== undefined) this.list.mark(this.marked, false);
    this.marked = hit;
    if (hit !== undefined) this.list.mark(hit, true);
  }
}
