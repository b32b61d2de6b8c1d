// Draws the two shipped chat backgrounds: npx tsx scripts/assets/chatBackgrounds.ts
import { join } from 'node:path';
import { chromium } from 'playwright';
import { chromiumProgram } from '../chromiumProgram';
import { projectFolder } from '../paths';

/** Large enough to be stretched over a chat; every pattern's period divides it, so it also tiles without a seam. */
const SIDE = 1200;

/** Thin lines of a middle tone on nothing: the theme's own colour shows through, light or dark. */
const INK = 'fill="none" stroke="#7d93b8" stroke-opacity="0.24" stroke-linecap="round" stroke-linejoin="round"';

const DOODLES = [
  'M-12-13h24a6 6 0 0 1 6 6v11a6 6 0 0 1-6 6H-2l-8 7v-7h-2a6 6 0 0 1-6-6V-7a6 6 0 0 1 6-6zM-9-5H9M-9 2H3',
  'M-17-1 17-14 8 15-2 6zM-2 6 17-14M-2 6v9l5-5',
  'M-16-11h32v22h-32zM-16-11 0 3l16-14',
  'M0-15a15 15 0 1 0 .01 0zM-7 4q7 8 14 0M-5-6v3M5-6v3',
  'M-16-9h22v18h-22zM6-2l11-6V8L6 2',
  'M0-16 4.5-5 16-4.5 7 3l3 12L0 8.5-10 15l3-12-9-7.5L-4.5-5z',
  'M-11-16H4l8 8v24h-23zM4-16v8h8M-5 1H6M-5 8H6',
  'M-13-7H9V5A9 9 0 0 1 0 14h-4a9 9 0 0 1-9-9zM9-4h2a5.5 5.5 0 0 1 0 11H9M-6-17v5M2-17v5',
];

function doodles(): string {
  const step = 100;
  const count = SIDE / step;
  const shapes: string[] = [];
  // One row and column beyond each edge: what is cut there goes on at the opposite one.
  for (let row = -1; row <= count; row++) {
    for (let column = -1; column <= count; column++) {
      const [across, down] = [(column + count) % count, (row + count) % count];
      const place = `translate(${(column + (down % 2) / 2) * step} ${(row + 0.5) * step})`;
      const tilt = (((across * 7 + down * 11) % 9) - 4) * 7;
      const doodle = DOODLES[(across * 3 + down * 5 + (down >> 1)) % DOODLES.length];
      shapes.push(
        `<g transform="${place}"><path transform="rotate(${tilt})" d="${doodle}"/><circle cx="50" cy="16" r="2.5"/></g>`,
      );
    }
  }
  return `<g ${INK} stroke-width="1.6">${shapes.join('')}</g>`;
}

function waves(): string {
  const gap = 24;
  const turn = (2 * Math.PI) / SIDE;
  const lines: string[] = [];
  for (let level = -4 * gap; level <= SIDE + 4 * gap; level += gap) {
    const points: string[] = [];
    for (let x = -4; x <= SIDE + 4; x += 4) {
      const swell = 34 * Math.sin(turn * (2 * x + level)) + 16 * Math.sin(turn * (3 * x - 3 * level));
      points.push(`${x},${(level + swell).toFixed(2)}`);
    }
    lines.push(`<polyline points="${points.join(' ')}"/>`);
  }
  return `<g ${INK} stroke-width="1.1">${lines.join('')}</g>`;
}

const browser = await chromium.launch({ executablePath: chromiumProgram() });
try {
  const page = await browser.newPage({ viewport: { width: SIDE, height: SIDE } });
  for (const [index, drawing] of [doodles(), waves()].entries()) {
    await page.setContent(
      `<body style="margin:0"><svg display="block" width="${SIDE}" height="${SIDE}">${drawing}</svg>`,
    );
    await page.screenshot({ path: join(projectFolder, `assets/images/option_${index + 1}.png`), omitBackground: true });
  }
} finally {
  await browser.close();
}
