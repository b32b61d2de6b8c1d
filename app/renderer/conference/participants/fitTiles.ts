const TILE_RATIO = 16 / 9;

interface Stage {
  width: number;
  height: number;
  gap: number;
}

/** The widest tiles of which `count` fit on the stage, and what stays free on either side of a full row. */
export function fitTiles(count: number, { width, height, gap }: Stage): { tileWidth: number; sideSpace: number } {
  let best = { tileWidth: 0, sideSpace: 0 };
  for (let columns = 1; columns <= count; columns++) {
    const gapsInRow = gap * (columns - 1);
    const rows = Math.ceil(count / columns);
    const widthForHeight = ((height - gap * (rows - 1)) / rows) * TILE_RATIO;
    const tileWidth = Math.floor(Math.min((width - gapsInRow) / columns, widthForHeight));
    const sideSpace = Math.floor((width - tileWidth * columns - gapsInRow) / 2);
    if (tileWidth > best.tileWidth) best = { tileWidth, sideSpace };
  }
  return best;
}
