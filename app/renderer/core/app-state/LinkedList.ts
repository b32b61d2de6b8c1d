/**
 * Keeps values in a doubly linked list. `append` adds at the tail, while `pop` and both removals
 * end in `unlink`, which joins the neighbours and keeps `head`, `tail` and `length` in step.
 * Searches walk from the head, so of several equal values the first is found.
 */
interface Link<Value> {
  value: Value;
  previous?: Link<Value>;
  next?: Link<Value>;
}

/** Positions count from the head, starting at 0. */
export class LinkedList<Value> {
  private head?: Link<Value>;
  private tail?: Link<Value>;
  length = 0;

  append(value: Value): void {
    const link = { value, previous: this.tail };
    if (this.tail) this.tail.next = link;
    else this.head = link;
    this.tail = link;
    this.length += 1;
  }

  pop(): Value | undefined {
    return this.tail && this.unlink(this.tail);
  }

  getIndexOf(value: Value): number {
    return [...this.links()].findIndex((link) => link.value === value);
  }

  /**
   * A position outside the list logs an error and gives undefined. `removeElementByValue` checks
   * for -1 first, so a missing value makes no noise.
   */
  removeFromPosition(position: number): Value | undefined {
    const link = [...this.links()][position];
    if (!link) console.error('Incorrect value of position');
    return link && this.unlink(link);
  }

  removeElementByValue(value: Value): void {
    const position = this.getIndexOf(value);
    if (position >= 0) this.removeFromPosition(position);
  }

  private *links(): Generator<Link<Value>> {
    for (let link = this.head; link; link = link.next) yield link;
  }

  private unlink({ value, previous, next }: Link<Value>): Value {
    if (previous) previous.next = next;
    else this.head = next;
    if (next) next.previous = previous;
    else this.tail = previous;
    this.length -= 1;
    return value;
  }
}
