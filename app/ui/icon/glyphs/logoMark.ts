import { LOGO_SHAPES, NATIVE_ICON_SIZE } from '../../../shared/logo';
import { placed } from '../drawing';

/** The parts of the product's mark, `size` across, around a point. */
export function logoParts(size: number, x = size / 2, y = x): string[] {
  return LOGO_SHAPES.map((part) => placed(part, { grid: NATIVE_ICON_SIZE, scale: size / NATIVE_ICON_SIZE, x, y }));
}

export function logoMark(size: number, x?: number, y?: number): string {
  return logoParts(size, x, y).join('');
}
