import { VIDEO_BITRATE } from '../../core/consts';

const MOSAIC_TILES = 12;
const STRIP_TILES = 6;

export function pageSizeOf(isMosaic: boolean): number {
  return isMosaic ? MOSAIC_TILES : STRIP_TILES;
}

/** Where a page begins once people have gone: it steps back until somebody is on it. */
export function settleStart(start: number, count: number, pageSize: number): number {
  if (start < pageSize) return 0;
  return start < count ? start : settleStart(start - pageSize, count, pageSize);
}

/** The most that one received camera may send, in bits per second, by the number of tiles beside it. */
export function bitrateCapOf(tileCount: number): number {
  if (tileCount === 0) return VIDEO_BITRATE.FHD;
  if (tileCount <= 4) return VIDEO_BITRATE.HD;
  return tileCount <= 6 ? VIDEO_BITRATE.nHD : VIDEO_BITRATE.HVGA;
}

export function layoutOf(tileCount: number): 'single' | 'couple' | 'average' | 'many' {
  if (tileCount === 1) return 'single';
  if (tileCount < 3) return 'couple';
  return tileCount <= 6 ? 'average' : 'many';
}
