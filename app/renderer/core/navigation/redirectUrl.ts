import { config } from '../config';
import { LocalStorageOmbraModules, LocalStorageRedirectUrl } from '../consts';
import { localStorageManager } from '../storage';
import { isSignInFragment } from './navigate';

const PARAMETER = 'redirectUrl';

/** Keeps the address that the start address wants opened after sign-in: all the rest of its query, and its fragment. */
export function setRedirectUrl({ search, hash }: Pick<Location, 'search' | 'hash'> = location): void {
  const at = search.indexOf(PARAMETER);
  if (at < 0) return;
  const address = search.slice(at + PARAMETER.length + 1) + (isSignInFragment(hash) ? '' : hash);
  if (isOwnAddress(address)) localStorageManager.set(LocalStorageRedirectUrl, address, true);
}

export function getRedirectUrl(): string | undefined {
  const address = localStorageManager.get(LocalStorageRedirectUrl);
  return address && isOwnAddress(address) ? address : undefined;
}

/** The stored address, once. */
export function takeRedirectUrl(): string | undefined {
  const address = getRedirectUrl();
  localStorageManager.del(LocalStorageRedirectUrl);
  return address;
}

/** The address is loaded into the window that holds the host bridge, so only the server and the suite qualify. */
function isOwnAddress(address: string): boolean {
  const modules = localStorageManager.getFromJson<{ Url?: string }[]>(LocalStorageOmbraModules);
  const ownAddresses = [config.APIHost, ...(Array.isArray(modules) ? modules.map((module) => module?.Url) : [])];
  const origin = webOrigin(address);
  return origin !== undefined && ownAddresses.map(webOrigin).includes(origin);
}

function webOrigin(address = ''): string | undefined {
  return /^https?:\/\//i.test(address) && URL.canParse(address) ? new URL(address).origin : undefined;
}
