/*
 * Keeps sign-ins as rows of grants and finds them by the SHA-256 hash of the token presented.
 * Issuing inserts a bare row that renew then fills; refreshing runs renew on the same row, so the
 * access token before it stops working at once. Expiry is measured by the real clock, which the
 * state's clock offset does not move.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { Store } from './store/Store';

interface TokenPair {
  accessToken: string;
  refreshToken: string;
  tokenExpiresIn: number;
}

export const tokenTables = `
  CREATE TABLE grants (
    id INTEGER PRIMARY KEY, userId TEXT NOT NULL,
    accessHash TEXT UNIQUE, expiresAt INTEGER, refreshHash TEXT UNIQUE, usedRefreshHash TEXT UNIQUE
  );`;

/** One grant per signed-in device. Only hashes are kept, so the database holds no token. */
export class Tokens {
  constructor(
    private readonly store: Store,
    private readonly lifetimeSeconds: () => number,
    private readonly onIssued: (token: string) => void,
  ) {}

  issue(userId: string): TokenPair {
    return this.store.change(() => {
      this.store.run('INSERT INTO grants (userId) VALUES (?)', userId);
      // Must follow the insert directly, as last_insert_rowid() names the latest row inserted on
      // the connection.
      return this.renew(this.store.value('SELECT last_insert_rowid()'));
    });
  }

  /** The used refresh token lives until its successor is used: the answer may get lost on its way. */
  refresh(refreshToken: string): TokenPair | undefined {
    const used = hash(refreshToken);
    const id = this.store.value<number>('SELECT id FROM grants WHERE refreshHash = ?1 OR usedRefreshHash = ?1', used);
    // Say R1 gave R2 but the answer was lost: R1 still matches as the used one and gives R3, which
    // overwrites R2. Once R3 is used, it takes R1's place and R1 is refused.
    return id === undefined ? undefined : this.renew(id, used);
  }

  userIdOf(accessToken = ''): string | undefined {
    const sql = 'SELECT userId FROM grants WHERE accessHash = ? AND expiresAt > ?';
    return this.store.value(sql, hash(accessToken), Date.now());
  }

  /**
   * Deletes the whole grant, so its refresh token dies too. An expired access token still works
   * here.
   */
  revoke(accessToken = ''): void {
    this.store.run('DELETE FROM grants WHERE accessHash = ?', hash(accessToken));
  }

  revokeAllOf(userId: string): void {
    this.store.run('DELETE FROM grants WHERE userId = ?', userId);
  }

  /**
   * Leaves the refresh hashes alone, so clients can still renew instead of signing in again.
   */
  expireAll(): void {
    this.store.run('UPDATE grants SET expiresAt = 0');
  }

  private renew(grantId: number | undefined, usedRefreshHash?: string): TokenPair {
    const pair = { accessToken: this.make(), refreshToken: this.make(), tokenExpiresIn: this.lifetimeSeconds() };
    this.store.run(
      'UPDATE grants SET accessHash = ?, expiresAt = ?, refreshHash = ?, usedRefreshHash = ? WHERE id = ?',
      hash(pair.accessToken),
      Date.now() + pair.tokenExpiresIn * 1000,
      hash(pair.refreshToken),
      usedRefreshHash,
      grantId,
    );
    return pair;
  }

  private make(): string {
    const token = randomBytes(24).toString('base64url');
    this.onIssued(token);
    return token;
  }
}

function hash(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}
