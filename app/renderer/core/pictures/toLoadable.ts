import { IpcPlatformEvent } from '../../../shared/channels/names';
import { hostIpc } from '../host';
import { readAsDataUrl } from './readAsDataUrl';

/**
 * What an element may load of a picture out of a file: of a drawing (SVG) only how it looks, since it can stop the page that
 * meets it, and the host paints only those that come over the network. Fails for one that cannot be painted.
 * What fills more than its usual places says how many pixels its longer side needs.
 */
export async function toLoadable(content: Blob, wantedSide?: number): Promise<Blob> {
  if (!/svg/i.test(content.type)) return content;
  const address = await readAsDataUrl(content);
  const drawing = address.slice(address.indexOf(',') + 1);
  const picture = await hostIpc.invoke(IpcPlatformEvent.paintDrawing, drawing, wantedSide);
  if (!picture) throw new Error('It cannot be painted');
  return new Blob([picture], { type: content.type });
}
