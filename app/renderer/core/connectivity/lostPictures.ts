import { channel, SOCKET_IS_BACK } from '../bus';
import { connectivityChecker } from './connectivityChecker';

/** By picture, so that one that has left the page is forgotten with it. */
const lostAddresses = new WeakMap<EventTarget, string>();
const standIns = new WeakMap<EventTarget, string>();

/** From the server, or from an outside service such as that of the maps. What stands in for a lost one is the page's own. */
const isFetched = (address: string) => /^https?:/.test(address) && !address.startsWith(`${location.origin}/`);

function note({ target: picture }: Event): void {
  if (!(picture instanceof HTMLImageElement) || !isFetched(picture.src)) return;
  lostAddresses.set(picture, picture.src);
  // Whoever put it there may have listened for the first failure only.
  const standIn = standIns.get(picture);
  if (standIn) picture.src = standIn;
}

function askAgain(): void {
  for (const picture of document.images) {
    const address = lostAddresses.get(picture);
    lostAddresses.delete(picture);
    const shown = picture.src;
    // Its place may have been given to another that is fetched.
    if (!address || (shown !== address && isFetched(shown))) continue;
    if (shown === address) standIns.delete(picture);
    else standIns.set(picture, shown);
    picture.src = address;
  }
}

/**
 * Pictures that did not come while the line was down are asked for again when it is back, whatever stands in for them
 * meanwhile. Whoever shows one need not know of it. Answers the way to stop.
 */
export function askAgainForLostPictures(): () => void {
  document.addEventListener('error', note, true);
  connectivityChecker.events.on('up', askAgain);
  channel('socket-channel').on(SOCKET_IS_BACK, askAgain);
  return () => {
    document.removeEventListener('error', note, true);
    connectivityChecker.events.off('up', askAgain);
    channel('socket-channel').off(SOCKET_IS_BACK, askAgain);
  };
}
