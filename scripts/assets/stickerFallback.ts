// Draws what stands in for a sticker that cannot be loaded: npx tsx scripts/assets/stickerFallback.ts
import { join } from 'node:path';
import { chromium } from 'playwright';
import { chromiumProgram } from '../chromiumProgram';
import { projectFolder } from '../paths';

/** A blank sticker with a peeled corner, in a middle tone that suits light and dark. */
const DRAWING = `
  <svg display="block" viewBox="0 0 48 48" fill="none" stroke="#7d93b8" stroke-width="1.2" stroke-linejoin="round" stroke-linecap="round">
    <path fill="#7d93b8" fill-opacity="0.16" d="M17 7h14a10 10 0 0 1 10 10v11L28 41H17A10 10 0 0 1 7 31V17A10 10 0 0 1 17 7z"/>
    <path fill="#7d93b8" fill-opacity="0.35" d="M41 28h-5a8 8 0 0 0-8 8v5z"/>
    <path d="M18 18v2.5M30 18v2.5M17.5 26.5a9 9 0 0 0 9 2.5"/>
  </svg>`;

const browser = await chromium.launch({ executablePath: chromiumProgram() });
try {
  const page = await browser.newPage({ viewport: { width: 288, height: 288 } });
  await page.setContent(`<body style="margin:0">${DRAWING}`);
  await page.screenshot({ path: join(projectFolder, 'assets/images/sticker_def.png'), omitBackground: true });
} finally {
  await browser.close();
}
