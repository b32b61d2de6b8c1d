import type { Rect, Size } from '../../../runtime/api';

/** Where a video lies when it is as large as the area allows, and centred. Nothing while either has no size. */
export function letterboxed(video: Size, area: Rect): Rect | null {
  const aspect = video.width / video.height;
  const fillsWidth = aspect > area.width / area.height;
  const width = fillsWidth ? area.width : area.height * aspect;
  const height = fillsWidth ? area.width / aspect : area.height;
  if (!(width >= 1 && height >= 1)) return null;
  return {
    x: Math.round(area.x + (area.width - width) / 2),
    y: Math.round(area.y + (area.height - height) / 2),
    width: Math.round(width),
    height: Math.round(height),
  };
}
