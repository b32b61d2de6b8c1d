/**
 * Builds SVG pictures as plain strings, from small helpers up to four finished drawings. The
 * helpers return fragments, larger shapes join them, and this wrapper adds the root element with
 * its size in pixels. The landscapes and camera backgrounds use the same helpers. The drawings are
 * put together once, when the module loads, so a helper has to stand above the drawings that call
 * it. Text is inserted as it is, without escaping.
 */
export const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-family="sans-serif">${content}</svg>`;

/**
 * Runs from top to bottom of whichever shape is filled with `url(#id)`, whatever its height. The
 * id has to be unique within the picture.
 */
export const fade = (id: string, from: string, to: string) =>
  `<linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`;

/**
 * Joins without a separator, so the result can go straight into markup or path data; a count of 0
 * gives an empty string.
 */
export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/**
 * Drawn 100 units tall with its foot at the origin, then set on the lower edge of the lake
 * picture, at 800. A height of 330 puts the tip at 470.
 */
const fir = (x: number, height: number) =>
  `<path transform="translate(${x} 800) scale(${height / 100})" d="M0-100l14 32H7l16 30H12l18 30H4V0h-8v-8h-26l18-30h-11l16-30h-7z"/>`;

/**
 * The glints narrow by 18 and move right by 9 per row, so they stay centred on 800, below the sun.
 * The firs get smaller from both sides towards the middle, which leaves the view over the water
 * open.
 */
const lake = svg(
  1280,
  800,
  `${fade('sky', '#5a6fc0', '#ffd3a1')}${fade('water', '#f3b998', '#36508c')}
  <path d="M0 0h1280v520H0z" fill="url(#sky)"/>
  <circle cx="800" cy="370" r="120" fill="#fff3d1" opacity=".3"/><circle cx="800" cy="370" r="74" fill="#fff3d1"/>
  <path d="M0 520V380l170-130 130 110 150-170 230 230 120 50 190-150 110 70 180-140v270z" fill="#8a7bb5"/>
  <path d="M0 520v-70l220-100 240 130 200 40h220l220-110 180 60v50z" fill="#55598f"/>
  <path d="M0 520h1280v280H0z" fill="url(#water)"/>
  ${repeat(7, (row) => `<rect x="${720 + row * 9}" y="${536 + row * 26}" width="${160 - row * 18}" height="7" rx="4" fill="#fff3d1" opacity="${0.8 - row / 10}"/>`)}
  <g fill="#1f2c4d">${repeat(5, (index) => fir(40 + index * 62, 330 - index * 48) + fir(1250 - index * 54, 250 - index * 40))}
  <path d="M500 640h110l-18 20h-76zM552 634v-92l46 92zM545 634v-66l-34 66z"/></g>`,
);

/**
 * The origin lies in the blossom and the stem hangs 600 below it. On the cover even the highest
 * tulip, at 540, reaches 1140, so the frame cuts the stems off and no end shows.
 */
const tulip = (x: number, y: number, color: string) =>
  `<g transform="translate(${x} ${y})"><path d="M0 0v600" stroke="#3d7a5c" stroke-width="9"/>
  <path d="M0 260c0-80 30-130 70-150 0 70-20 120-70 150z" fill="#4f9a72"/>
  <path d="M-50-90l28 30 22-42 22 42 28-30c10 70-10 104-50 104s-60-34-50-104z" fill="${color}"/></g>`;

/**
 * The distance from the middle sets the heights 720, 630, 540, 630 and 720, an arch with its top
 * in the centre.
 */
const cover = svg(
  720,
  1000,
  `${fade('paper', '#fdf6ea', '#dcefdd')}<path d="M0 0h720v1000H0z" fill="url(#paper)"/>
  <circle cx="360" cy="660" r="290" fill="#f9dfb8"/>
  <text x="360" y="190" font-size="120" font-weight="bold" text-anchor="middle" fill="#27364f">Spring</text>
  <text x="360" y="270" font-size="30" letter-spacing="8" text-anchor="middle" fill="#55627a">LARKFIELD CATALOGUE</text>
  ${['#e56b8f', '#e8825a', '#9b7be8', '#d9a03f', '#e56b8f'].map((color, index) => tulip(120 + index * 120, 540 + Math.abs(index - 2) * 90, color)).join('')}`,
);

/**
 * Drawn around the origin, so that each sticker can move it into place with a group of its own.
 */
const face = `<g fill="none" stroke="#4a3222" stroke-width="7" stroke-linecap="round">
  <path d="M-30-6q9-12 18 0M12-6q9-12 18 0M-17 17q17 18 34 0"/></g>
  <g fill="#f0806c" opacity=".6"><circle cx="-38" cy="14" r="9"/><circle cx="38" cy="14" r="9"/></g>`;

/**
 * Twelve rays at steps of 30 degrees close the circle. They end 86 from the centre, which leaves a
 * gap of 12 around the disc.
 */
const sun = svg(
  256,
  256,
  `<g transform="translate(128 128)">
  ${repeat(12, (ray) => `<rect x="-8" y="-120" width="16" height="34" rx="8" fill="#f5a93b" transform="rotate(${ray * 30})"/>`)}
  <circle r="74" fill="#ffd25e"/>${face}</g>`,
);

/**
 * The handle comes before the cup, which covers its ends. There is no background, so the sticker
 * stays transparent around the drawing.
 */
const tea = svg(
  256,
  256,
  `<g fill="none" stroke-linecap="round"><path d="M186 118c58-6 52 70-8 66" stroke="#5cb8d4" stroke-width="16"/>
  <path d="M88 74c-16-20 14-28 0-50M120 74c-16-20 14-28 0-50M152 74c-16-20 14-28 0-50" stroke="#a9b6c8" stroke-width="8"/></g>
  <rect x="30" y="216" width="180" height="16" rx="8" fill="#3f92b0"/>
  <path d="M46 92h148v66a62 62 0 0 1-62 62h-24a62 62 0 0 1-62-62z" fill="#7fd0e8"/>
  <g transform="translate(120 146)">${face}</g>`,
);

/**
 * makeSampleMedia looks drawings up by these keys and uses the same names for its files, so
 * renaming one means changing its lists of pictures or stickers too.
 */
export const sampleDrawings = { lake, cover, sun, tea };
