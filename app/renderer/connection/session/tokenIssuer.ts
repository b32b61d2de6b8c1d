import { config, withoutLastSlash } from '../../core/config';
import { LocalStorageKeyExpiresIn, LocalStorageKeyRefreshToken, LocalStorageTokenIssuer } from '../../core/consts';
import { localStorageManager } from '../../core/storage';

/** Kept here as well: every request asks, and each read of encrypted storage is a round trip to the host. */
let issuer: string | undefined;

function note(server: string): void {
  issuer = withoutLastSlash(server);
  localStorageManager.set(LocalStorageTokenIssuer, issuer);
}

/** The one server to which the stored tokens, sign-in key and password belong. No other may see them. */
export const tokenIssuer = {
  /** A session older than this record belongs to the server that the page starts with. */
  load(getStartServer: () => string): void {
    issuer = localStorageManager.get(LocalStorageTokenIssuer) ?? undefined;
    if (!issuer) note(getStartServer());
  },

  /** Whether the address is the issuer's own or lies below it. */
  owns(address: string): boolean {
    return issuer !== undefined && `${address}/`.startsWith(`${issuer}/`);
  },

  isCurrentServer(): boolean {
    return issuer === withoutLastSlash(config.APIHost);
  },

  /** Call before storing a credential: what an earlier server left must not pass for the current one's. */
  becomeCurrentServer(): void {
    if (this.isCurrentServer()) return;
    localStorageManager.del(LocalStorageKeyRefreshToken);
    localStorageManager.del(LocalStorageKeyExpiresIn);
    localStorageManager.deleteSignInSecrets();
    note(config.APIHost);
  },
};
