/** An invented town that repeats itself over the whole earth. Its units are the pixels of zoom 14. */

const BLOCK = 128;
const BLOCKS = 8;
/**
 * 1024 pixels. WORLD is exactly 8192 of them, so the pattern also closes where the map's left and
 * right edges meet.
 */
const PERIOD = BLOCK * BLOCKS;
const TILE = 512;
const WORLD = TILE * 2 ** 14;

const ROADS = ['Lark', 'Maple', 'Mill', 'Harbour', 'Orchard', 'Baker', 'Linden', 'Meadow'];
const PARKS = new Set([2, 13, 14, 24, 43, 55]);

interface Point {
  lat: number;
  lng: number;
}

/**
 * JavaScript's remainder keeps the sign, hence the second round: -100 becomes 924.
 */
const inPeriod = (value: number) => ((value % PERIOD) + PERIOD) % PERIOD;
const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, i) => draw(i)).join('');
const box = (x: number, y: number, width: number, height: number, color: string, radius = 2) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${color}"/>`;

function drawBlock(index: number): string {
  const [x, y] = [(index % BLOCKS) * BLOCK, Math.floor(index / BLOCKS) * BLOCK];
  if (PARKS.has(index)) return box(x + 6, y + 6, BLOCK - 12, BLOCK - 12, '#c4e2b4', 8);
  return times(9, (house) => {
    // Always the same for the same block and house, so neighbouring tiles agree on what they
    // share. It ranges from 0 to 12: block 1, house 0 gives 37 % 13 = 11, a house 29 wide and 28
    // high. Values 0 and 1 leave a gap, as does the middle plot.
    const chance = (index * 37 + house * 53 + index * house * 11) % 13;
    const [left, top] = [x + 12 + (house % 3) * 36, y + 12 + Math.floor(house / 3) * 36];
    return house === 4 || chance < 2 ? '' : box(left, top, 18 + chance, 31 - ((chance * 5) % 13), '#dfdad0');
  });
}

const road = (path: string, isMain: boolean) =>
  `<path d="${path}" stroke="${isMain ? '#fbdf9d' : '#fff'}" stroke-width="${isMain ? 13 : 8}"/>`;

const roadName = (row: number) =>
  times(
    2,
    (half) =>
      `<text x="${half * 512 + 150 + (row % 3) * 110}" y="${row * BLOCK + 3}">${ROADS[row % BLOCKS]} Street</text>`,
  );

/**
 * Built once and painted from back to front: ground, blocks, river, roads, names. The river is at
 * y 660 at both x 0 and x 1024, so the repeats join. The ninth road supplies the half of its
 * stroke that the pattern's edge cuts off the first.
 */
const TOWN =
  box(0, 0, PERIOD, PERIOD, '#efece5', 0) +
  times(BLOCKS * BLOCKS, drawBlock) +
  '<path d="M-256 560Q-128 580 0 660T256 740 512 600 768 560 1024 660 1280 740" fill="none" stroke="#a9d3ee" stroke-width="54"/>' +
  times(BLOCKS + 1, (n) => road(`M0 ${n * BLOCK}H${PERIOD}M${n * BLOCK} 0V${PERIOD}`, n === 3)) +
  `<g font-family="sans-serif" font-size="9" fill="#77736b">${times(BLOCKS + 1, roadName)}</g>`;

/**
 * Left and top are in zoom 14 pixels; the size and `above` are in pixels of the finished picture.
 * The shift is applied before the scale. Folding it into one period changes nothing visible and
 * keeps the numbers small.
 */
function drawView(left: number, top: number, scale: number, [width, height]: [number, number], above = ''): string {
  const shift = `scale(${scale}) translate(${-inPeriod(left)} ${-inPeriod(top)})`;
  const town = `<pattern id="town" width="${PERIOD}" height="${PERIOD}" patternUnits="userSpaceOnUse" patternTransform="${shift}">${TOWN}</pattern>`;
  const ground = box(0, 0, width, height, '#efece5', 0) + box(0, 0, width, height, 'url(#town)', 0);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${town}${ground}${above}</svg>`;
}

/**
 * Web Mercator, with y growing southwards; latitude and longitude 0 land in the middle of WORLD.
 * Latitude is held within 85 degrees because y runs to infinity at the poles.
 */
function project({ lat, lng }: Point): [x: number, y: number] {
  const radians = (Math.max(-85, Math.min(85, lat)) * Math.PI) / 180;
  return [(lng / 360 + 0.5) * WORLD, (0.5 - Math.asinh(Math.tan(radians)) / (2 * Math.PI)) * WORLD];
}

/**
 * At zoom 15 the scale is 2, so column 3 begins at 3 * 512 / 2 = 768 and the tile spans 256 town
 * pixels.
 */
export function drawTile(zoom: number, column: number, row: number): string {
  const scale = 2 ** (zoom - 14);
  return drawView((column * TILE) / scale, (row * TILE) / scale, scale, [TILE, TILE]);
}

/**
 * At scale 2 the picture shows 300 by 150 town pixels, so these offsets put the point at its
 * centre, 300,150, where the pin's tip is.
 */
export function drawPlace(point: Point): string {
  const [x, y] = project(point);
  const pin = `<path d="M300 150c-9-14-17-23-17-33a17 17 0 0 1 34 0c0 10-8 19-17 33z"/><circle cx="300" cy="117" r="6" fill="#fff"/>`;
  return drawView(x - 150, y - 75, 2, [600, 300], pin);
}

/**
 * Picks the nearest road that runs across, with the same index as the names on the map. At y 1000
 * the quotient rounds to 8, which wraps to 0, "Lark"; x 500 gives number 32.
 */
export function addressOf(point: Point) {
  const [x, y] = project(point).map(inPeriod) as [number, number];
  const street = `${ROADS[Math.round(y / BLOCK) % BLOCKS]} Street`;
  return { state: 'Westmoor', city: 'Larkfield', road: street, house_number: String(1 + Math.floor(x / 16)) };
}
