/*
 * Issues, renews and checks random token pairs, each belonging to a grant in the state file. Both
 * issue and refresh end in renew, which replaces the grant's hashes and saves; a given token is
 * looked up by hashing it again. The plain tokens go only to the caller and to onIssued.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { LastingState, StateFile } from './StateFile';

type Grant = LastingState['grants'][number];

export interface TokenPair {
  accessToken: string;
  refreshToken: string;
  tokenExpiresIn: number;
}

/** One grant per signed-in device. Only hashes are kept, so the state file holds no token. */
export class Tokens {
  constructor(
    private readonly file: StateFile,
    private readonly lifetimeSeconds: () => number,
    private readonly onIssued: (token: string) => void,
  ) {}

  issue(userId: string): TokenPair {
    // The empty hash matches no token, as a SHA-256 digest has 64 digits; renew fills it in.
    const grant: Grant = { userId, accessHash: '', expiresAt: 0, refreshHashes: [] };
    this.file.state.grants.push(grant);
    return this.renew(grant, []);
  }

  /** The used refresh token lives until its successor is used: the answer may get lost on its way. */
  refresh(refreshToken: unknown): TokenPair | undefined {
    const used = hash(refreshToken);
    // The expiry is not checked here: it concerns the access token alone, so a client can refresh
    // after expireAll.
    const grant = this.file.state.grants.find(({ refreshHashes }) => refreshHashes.includes(used));
    return grant && this.renew(grant, [used]);
  }

  userIdOf(accessToken: unknown): string | undefined {
    const given = hash(accessToken);
    return this.file.state.grants.find(({ accessHash, expiresAt }) => accessHash === given && expiresAt > Date.now())
      ?.userId;
  }

  revoke(accessToken: unknown): void {
    const given = hash(accessToken);
    // Drops the whole grant, and its refresh tokens with it.
    this.keepOnly(({ accessHash }) => accessHash !== given);
  }

  revokeAllOf(userId: string): void {
    this.keepOnly((grant) => grant.userId !== userId);
  }

  expireAll(): void {
    for (const grant of this.file.state.grants) grant.expiresAt = 0;
    this.file.save();
  }

  private keepOnly(shouldStay: (grant: Grant) => boolean): void {
    this.file.state.grants = this.file.state.grants.filter(shouldStay);
    this.file.save();
  }

  private renew(grant: Grant, survivingHashes: string[]): TokenPair {
    const pair = { accessToken: this.make(), refreshToken: this.make(), tokenExpiresIn: this.lifetimeSeconds() };
    grant.accessHash = hash(pair.accessToken);
    grant.expiresAt = Date.now() + pair.tokenExpiresIn * 1000;
    // Using R1 leaves [R2, R1]. If R1 comes again, the list is [R3, R1] and R2 is void; if R2
    // comes, it is [R3, R2] and R1 is void.
    grant.refreshHashes = [hash(pair.refreshToken), ...survivingHashes];
    this.file.save();
    return pair;
  }

  private make(): string {
    const token = randomBytes(24).toString('base64url');
    this.onIssued(token);
    return token;
  }
}

function hash(token: unknown): string {
  // String() lets a missing token be hashed like any other instead of throwing.
  return createHash('sha256').update(String(token)).digest('hex');
}
