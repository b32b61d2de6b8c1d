import { injectable } from '../container';

/** Values for one run. Some hold a whole session, so nothing here is logged or written to a file. */
@injectable()
export class TemporaryStorageService {
  private readonly values = new Map<string, unknown>();

  set(key: string, value: unknown): void {
    this.values.set(key, value);
  }

  get(key: string): unknown {
    return this.values.get(key);
  }

  remove(key: string): void {
    this.values.delete(key);
  }

  clear(): void {
    this.values.clear();
  }
}
