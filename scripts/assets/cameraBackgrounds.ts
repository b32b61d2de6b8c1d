// Draws the shipped pictures that a camera can show behind the person: npx tsx scripts/assets/cameraBackgrounds.ts
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { chromiumProgram } from '../chromiumProgram';
import { projectFolder } from '../paths';
import { drawLandscape } from './landscapes';
import { fade, repeat, svg } from './sampleDrawings';

const FRAME = { width: 1280, height: 720 };

/** As far behind the person as a real wall, and so a little out of focus. */
const room = (defs: string, content: string) =>
  svg(
    FRAME.width,
    FRAME.height,
    `<defs>${defs}<filter id="depth" x="-5%" y="-5%" width="110%" height="110%"><feGaussianBlur stdDeviation="3.5"/></filter></defs>
    <g filter="url(#depth)">${content}</g>`,
  );

/**
 * Stands a row of books on the line `y`, from `x` to the right. Each takes 21 units, 18 of them
 * its own width, so six books span 123.
 */
const books = (x: number, y: number, colors: string[]) =>
  colors
    .map((color, index) => {
      // Uneven heights without randomness, from 74 to 99: the first four books are 74, 85, 96 and
      // 81 high. The picture therefore stays the same on each run.
      const height = 74 + ((index * 37) % 26);
      return `<rect x="${x + index * 21}" y="${y - height}" width="18" height="${height}" rx="2" fill="${color}"/>`;
    })
    .join('');

/**
 * The origin is the point where the leaves meet. They fan out from -76 to 76 degrees, and the pot
 * is painted last so that it covers their lower ends; it reaches 76 units below the origin, before
 * scaling.
 */
const plant = (x: number, y: number, size: number, leaf: string, pot: string) =>
  `<g transform="translate(${x} ${y}) scale(${size})">
  ${repeat(9, (index) => `<path transform="rotate(${(index - 4) * 19})" d="M0 0C-26-50-20-120 0-156 20-120 26-50 0 0z" fill="${leaf}" opacity="${0.72 + (index % 3) * 0.14}"/>`)}
  <path d="M-40-8h80l-10 84h-60z" fill="${pot}"/></g>`;

/**
 * One window pane with a hill at its foot. It fills itself from the gradient `day`, so a room that
 * uses it has to define that id, as the study does.
 */
const pane = (x: number, y: number) =>
  `<rect x="${x}" y="${y}" width="150" height="196" fill="url(#day)"/>
  <path d="M${x} ${y + 196}v-40q38-34 75-12t75-8v60z" fill="#a9cdb4"/>`;

/**
 * Wall and floor reach 20 units past the frame, because a blur mixes in what lies next to a shape,
 * and a wall ending at the frame would fade out along the border. The panes are 12 units apart,
 * which leaves bars of the window frame visible between them.
 */
const study = room(
  `${fade('wall', '#f3ede3', '#e2d6c5')}${fade('day', '#a8d3f0', '#eaf6fb')}`,
  `<path d="M-20-20h1320v760H-20z" fill="url(#wall)"/>
  <path d="M-20 610h1320v130H-20z" fill="#c9a884"/><path d="M-20 600h1320v16H-20z" fill="#fbf8f2"/>
  <rect x="70" y="70" width="340" height="432" rx="6" fill="#fffdf9"/>
  ${pane(84, 84)}${pane(246, 84)}${pane(84, 292)}${pane(246, 292)}
  <rect x="50" y="500" width="380" height="18" rx="4" fill="#fffdf9"/>
  ${plant(130, 430, 0.9, '#4f9a72', '#d9825b')}
  <g fill="#b98a62"><rect x="880" y="210" width="340" height="14"/><rect x="880" y="370" width="340" height="14"/></g>
  ${books(900, 210, ['#5b8def', '#e8b04a', '#e7e2d8', '#3f7f78', '#d9825b', '#8796ad'])}
  ${books(1060, 370, ['#e7e2d8', '#3f7f78', '#5b8def', '#d9825b', '#e8b04a', '#6f86a8'])}
  <circle cx="1130" cy="176" r="32" fill="#f8f3ea"/><path d="M930 370v-64h70v64z" fill="#8fb7a4"/>
  ${plant(1140, 560, 1.15, '#3f8a66', '#f8f3ea')}`,
);

/**
 * Uses the ids `wall` and `depth` just as the study does; they don't clash because each picture is
 * loaded as a page of its own. The glow goes over the wall but under the lamp, and its gradient
 * ends fully transparent, so the circle shows no rim.
 */
const evening = room(
  `${fade('wall', '#2c3a5c', '#1f2942')}
  <radialGradient id="glow"><stop stop-color="#ffdf9e" stop-opacity=".8"/><stop offset=".5" stop-color="#ffdf9e" stop-opacity=".2"/><stop offset="1" stop-color="#ffdf9e" stop-opacity="0"/></radialGradient>`,
  `<path d="M-20-20h1320v760H-20z" fill="url(#wall)"/><path d="M-20 620h1320v120H-20z" fill="#3b2f36"/>
  <circle cx="205" cy="270" r="330" fill="url(#glow)"/>
  <path d="M199 300h12v320h-12zM150 612h110v14H150z" fill="#c7a15a"/><path d="M150 220h110l34 96H116z" fill="#fff0c9"/>
  <g fill="#46587f"><rect x="850" y="90" width="170" height="220" rx="4"/><rect x="1050" y="130" width="140" height="180" rx="4"/></g>
  <path d="M866 106h138v188H866z" fill="#e8825a"/><circle cx="935" cy="190" r="42" fill="#ffd9a0"/><path d="M866 294v-60q70-40 138 0v60z" fill="#5a3550"/>
  <path d="M1064 144h112v152h-112z" fill="#8fc1c0"/><path d="M1064 296l46-80 30 44 18-22 18 58z" fill="#2f5d68"/>
  <rect x="830" y="470" width="390" height="16" fill="#8a6848"/>
  ${books(850, 470, ['#e8b04a', '#c65b52', '#dfe7f3', '#4f8f88', '#e8825a', '#7d93b8', '#dfe7f3'])}
  ${plant(1150, 402, 0.75, '#5da583', '#dfe7f3')}`,
);

/**
 * The position decides the file name, so reordering renames the pictures. Seed 35 picks scene 35 %
 * 5 = 0, the ridges, in light 105 % 8 = 1.
 */
const pictures = [study, evening, drawLandscape(35, FRAME)];

/** The tile that stands for a blurred background: somebody sharp before a room that is not. */
const blurTile = (background: string) => `<body style="margin:0;overflow:hidden">
  <div style="filter:blur(2px);scale:1.15">${background.replace('<svg ', '<svg style="display:block;width:100%;height:auto" ')}</div>
  <svg viewBox="0 0 168 105" style="position:absolute;inset:0">
    <path d="M38 105c0-28 20-40 46-40s46 12 46 40z" fill="#3f6fb5"/><circle cx="84" cy="44" r="21" fill="#f1c7a5"/>
    <path d="M62 44c-3-40 47-40 44 0-4-12-10-17-22-17s-18 5-22 17z" fill="#5a3b2c"/>
  </svg>`;

const browser = await chromium.launch({ executablePath: chromiumProgram() });
try {
  // A screenshot takes in the viewport, so this size becomes the size of the saved pictures.
  const page = await browser.newPage({ viewport: FRAME });
  const folder = join(projectFolder, 'assets/images/chromakey');
  // Creates missing parent folders too, and does not fail if the folder is already there.
  mkdirSync(folder, { recursive: true });
  for (const [index, drawing] of pictures.entries()) {
    // As a block the drawing sits flush in the page; inline, it would stand on a text baseline
    // with a gap below. The replacement touches only the first match, the outer tag.
    await page.setContent(`<body style="margin:0">${drawing.replace('<svg ', '<svg display="block" ')}`);
    await page.screenshot({ path: join(folder, `chromakey${index + 1}.jpg`), quality: 86 });
  }
  // Matches the view box of the figure in the tile, so its units are pixels. It has to come after
  // the loop, which needs the large viewport.
  await page.setViewportSize({ width: 168, height: 105 });
  await page.setContent(blurTile(evening));
  // The format follows the file extension. PNG takes no quality setting, unlike the JPEG files
  // above.
  await page.screenshot({ path: join(projectFolder, 'assets/images/blur-background.png') });
} finally {
  // Runs after a failure as well; otherwise the browser process would be left behind.
  await browser.close();
}
