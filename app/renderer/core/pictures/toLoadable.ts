import { IpcPlatformEvent } from '../../../shared/channels/names';
import { hostIpc } from '../host';
import { readAsDataUrl } from './readAsDataUrl';

/**
 * What an element may load of a picture out of a file: of a drawing (SVG) only how it looks, since it can stop the page that
 * meets it, and the host paints only those that come over the network. Fails for one that cannot be painted.
 */
export async function toLoadable(content: Blob): Promise<Blob> {
  if (!/svg/i.test(content.type)) return content;
  const address = await readAsDataUrl(content);
  const picture = await hostIpc.invoke(IpcPlatformEvent.paintDrawing, address.slice(address.indexOf(',') + 1));
  if (!picture) throw new Error('It cannot be painted');
  return new Blob([picture], { type: content.type });
}
