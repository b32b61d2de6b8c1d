/** The scheme of the application's own links. */
export const protocol = 'nerlo-cordo';

export enum DeeplinkEvent {
  joinByLink = 'link',
  redirect = 'redirect',
}

export function hasOwnScheme(address: string): boolean {
  return address.toLowerCase().startsWith(`${protocol}:`);
}
