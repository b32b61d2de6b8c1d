import { channel, SOCKET_IS_BACK } from '../bus';
import { config } from '../config';
import { connectivityChecker } from './connectivityChecker';

/** By picture, so that one that has left the page is forgotten with it. */
const lostAddresses = new WeakMap<EventTarget, string>();
const standIns = new WeakMap<EventTarget, string>();

const isOnServer = (address: string) => Boolean(config.APIHost) && address.startsWith(config.APIHost);

function note({ target: picture }: Event): void {
  if (!(picture instanceof HTMLImageElement) || !isOnServer(picture.src)) return;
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
    // Its place may have been given to another of the server's pictures.
    if (!address || (shown !== address && isOnServer(shown))) continue;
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
