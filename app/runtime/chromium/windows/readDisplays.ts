import type { Display } from '../../api';
import type { Engine } from '../engine/Engine';

/** The primary display first. */
export async function readDisplays({ browser }: Engine): Promise<Display[]> {
  const { screenInfos } = await browser.send('Emulation.getScreenInfos');
  return screenInfos
    .toSorted((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
    .map((screen) => ({
      id: Number(screen.id),
      bounds: { x: screen.left, y: screen.top, width: screen.width, height: screen.height },
      workArea: { x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight },
      scaleFactor: screen.devicePixelRatio,
    }));
}
