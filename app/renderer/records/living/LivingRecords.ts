import { attempt } from '../../core/logging';

/**
 * The records of one kind that somebody has made and not yet ended, by the ids under which events name them.
 * Finding, filing and dropping a record cost the same with fifty records as with five thousand.
 */
export class LivingRecords<Item> {
  private readonly itemsById = new Map<string, Set<Item>>();
  private readonly idsByItem = new Map<Item, string[]>();

  get size(): number {
    return this.idsByItem.size;
  }

  /** Files the record under these ids in place of its earlier ones. What is no text is no id. */
  file(item: Item, ...candidates: unknown[]): void {
    this.drop(item);
    const ids = candidates.filter((id): id is string => typeof id === 'string' && id !== '');
    this.idsByItem.set(item, ids);
    for (const id of ids) this.itemsById.set(id, (this.itemsById.get(id) ?? new Set<Item>()).add(item));
  }

  drop(item: Item): void {
    for (const id of this.idsByItem.get(item) ?? []) {
      const items = this.itemsById.get(id);
      items?.delete(item);
      if (items?.size === 0) this.itemsById.delete(id);
    }
    this.idsByItem.delete(item);
  }

  has(item: Item): boolean {
    return this.idsByItem.has(item);
  }

  /** Takes an id as it came in an event, whatever that is. */
  find(id: unknown): Item[] {
    return typeof id === 'string' ? [...(this.itemsById.get(id) ?? [])] : [];
  }

  /** Only for what concerns every record, such as a change of language: this one does grow with the list. */
  all(): Item[] {
    return [...this.idsByItem.keys()];
  }

  /** One record that throws does not keep the event from the others; one that was ended meanwhile hears nothing. */
  tell(id: unknown, deliver: (item: Item) => void): void {
    for (const item of this.find(id)) {
      if (this.has(item)) attempt('A record could not follow an event', () => deliver(item));
    }
  }

  clear(): void {
    this.itemsById.clear();
    this.idsByItem.clear();
  }
}
