import { localStorageManager as storage } from './localStorageManager';

/** What one user on one server has left in page storage. It steps aside for the next, and waits there for its own. */
export class OwnedRecord<Fields extends object> {
  constructor(private readonly key: string) {}

  /** Whoever wrote last. */
  get owner(): string | undefined {
    return storage.getRecord<{ owner: string }>(this.key)?.owner;
  }

  /** Everybody who has left something. */
  get owners(): string[] {
    const before = this.besides('');
    const others = storage.keys().filter((key) => key.startsWith(before));
    return [this.owner ?? [], ...others.map((key) => key.slice(before.length))].flat();
  }

  read(owner: string): Partial<Fields> | undefined {
    return storage.getRecord<Fields>(this.owner === owner ? this.key : this.besides(owner));
  }

  /** Throws when page storage is full. What lay there is still there then. */
  write(owner: string, fields: Fields): void {
    const last = this.owner;
    if (last && last !== owner) storage.set(this.besides(last), storage.get(this.key));
    storage.setAsJson(this.key, { ...fields, owner });
    storage.del(this.besides(owner));
  }

  remove(owner: string): void {
    if (this.owner === owner) storage.del(this.key);
    storage.del(this.besides(owner));
  }

  private besides(owner: string): string {
    return `${this.key} ${owner}`;
  }
}
