import { SortedRuns } from './SortedRuns';

interface Ranked {
  get(name: 'pinned' | 'lastUpdate'): number | undefined;
}

interface Place<Item> {
  item: Item;
  pinned: number;
  time: number;
  /** Decides between equal times, so that no two places are ever equal. */
  turn: number;
}

export type Front = Pick<Place<unknown>, 'time' | 'turn'>;

const timeOf = (item: Ranked, name: 'pinned' | 'lastUpdate') => Number(item.get(name)) || 0;

function isAbove<Item>(one: Place<Item>, other: Place<Item>): boolean {
  return (one.pinned - other.pinned || one.time - other.time || other.turn - one.turn) > 0;
}

/**
 * The chats from the top of the list down: the latest pin first, then the newest change. Chats of equal times stay
 * in the order of their arrival, and one that was put in front stays there whatever its time says.
 */
export class DisplayOrder<Item extends Ranked> {
  /** How far the screen was scrolled when it was left. */
  topPx = 0;
  private readonly places = new SortedRuns<Place<Item>>(isAbove);
  private readonly placeOf = new Map<Item, Place<Item>>();
  private turns = 0;

  get length(): number {
    return this.placeOf.size;
  }

  slice(start?: number, end?: number): Item[] {
    return this.places.slice(start, end).map(({ item }) => item);
  }

  indexOf(item: Item): number {
    const place = this.placeOf.get(item);
    return place ? this.places.indexOf(place) : -1;
  }

  /** Puts the chat where its own pin and time belong. Like the next two, it answers whether anything has moved. */
  place(item: Item): boolean {
    return this.move(item, timeOf(item, 'lastUpdate'), this.placeOf.get(item)?.turn ?? ++this.turns);
  }

  followPin(item: Item): boolean {
    const place = this.placeOf.get(item);
    return place ? this.move(item, place.time, place.turn) : this.place(item);
  }

  /** First among the unpinned; a pinned chat will be so when it loses its pin. */
  lead(item: Item, { time, turn } = this.reserveFront()): boolean {
    return this.move(item, Math.max(timeOf(item, 'lastUpdate'), time), turn);
  }

  /** For a chat that has yet to come: those that are put in front meanwhile stay above it. */
  reserveFront(): Front {
    return { time: this.places.firstBeyond(({ pinned }) => pinned > 0)?.time ?? 0, turn: -++this.turns };
  }

  remove(item: Item): void {
    const place = this.placeOf.get(item);
    if (place) this.places.remove(place);
    this.placeOf.delete(item);
  }

  clear(): void {
    this.places.clear();
    this.placeOf.clear();
  }

  private move(item: Item, time: number, turn: number): boolean {
    const before = this.placeOf.get(item);
    const from = before && this.places.indexOf(before);
    const place = { item, pinned: timeOf(item, 'pinned'), time, turn };
    if (before) this.places.remove(before);
    this.places.insert(place);
    this.placeOf.set(item, place);
    return !before || this.places.indexOf(place) !== from;
  }
}
