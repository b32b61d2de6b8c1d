/** A camera's picture, and the narrowest part of it that still shows whoever sits before it. */
const WIDEST_RATIO = 16 / 9;
const NARROWEST_RATIO = 4 / 3;

interface Stage {
  width: number;
  height: number;
  gap: number;
}

/** The largest tiles of which `count` fit on the stage, and what stays free on either side of a full row. */
export function fitTiles(count: number, { width, height, gap }: Stage) {
  let best = { tileWidth: 0, tileHeight: 0, sideSpace: 0 };
  for (let columns = 1; columns <= count; columns++) {
    const rows = Math.ceil(count / columns);
    const gapsInRow = gap * (columns - 1);
    const roomHeight = (height - gap * (rows - 1)) / rows;
    const tileWidth = Math.max(0, Math.floor(Math.min((width - gapsInRow) / columns, roomHeight * WIDEST_RATIO)));
    const tileHeight = Math.floor(Math.min(roomHeight, tileWidth / NARROWEST_RATIO));
    const sideSpace = Math.floor((width - tileWidth * columns - gapsInRow) / 2);
    if (tileWidth * tileHeight > best.tileWidth * best.tileHeight) best = { tileWidth, tileHeight, sideSpace };
  }
  return best;
}
