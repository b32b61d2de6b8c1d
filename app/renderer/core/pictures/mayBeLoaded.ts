import { IpcPlatformEvent } from '../../../shared/channels/names';
import { hostIpc } from '../host';
import { readAsDataUrl } from './readAsDataUrl';

/**
 * Ask before a picture out of a file gets any element. A drawing (SVG) can stop the page that meets it, and the host
 * examines only those that come over the network.
 */
export async function mayBeLoaded(content: Blob): Promise<boolean> {
  if (!/svg/i.test(content.type)) return true;
  const address = await readAsDataUrl(content);
  return hostIpc.invoke(IpcPlatformEvent.canDraw, address.slice(address.indexOf(',') + 1)).catch(() => false);
}
