import type { Image } from '../../../runtime/api';

export function dataUrlOf({ png }: Image): string {
  return `data:image/png;base64,${Buffer.from(png).toString('base64')}`;
}
