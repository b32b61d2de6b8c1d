import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { PNG } from 'pngjs';
import { outFolder } from '../../scripts/paths';

export const picturesFolder = join(outFolder, 'screens');

const themes = ['classic', 'light', 'dark'];
const sizes = { small: { width: 800, height: 650 }, full: { width: 1600, height: 1000 } };

export interface PictureOptions {
  /** For a window that cannot be resized: only its own size is taken. */
  isFixedSize?: boolean;
  /** A scrolling element: the picture grows until all of it shows. */
  whole?: string;
  /** Opens the screen anew for each size, for screens that place things once. Its pages are closed afterwards. */
  reopen?: (size: { width: number; height: number }) => Promise<Page>;
}

/** Saves a screen in every theme and size, and one sheet with the three small pictures side by side. */
export async function takePictures(name: string, page: Page, options: PictureOptions = {}): Promise<void> {
  mkdirSync(picturesFolder, { recursive: true });
  const save = (ending: string, bytes: Buffer) =>
    writeFileSync(join(picturesFolder, `${name.replace(/[^\w.-]+/g, '-')}.${ending}.png`), bytes);

  if (!options.isFixedSize) await resize(page, sizes.small, options.whole);
  const small = await inEveryTheme(page);
  for (const [theme, picture] of small) save(`${theme}.small`, picture);
  save('all', sideBySide([...small.values()]));
  if (options.isFixedSize) return;

  const large = (await options.reopen?.(sizes.full)) ?? page;
  await resize(large, sizes.full, options.whole);
  for (const [theme, picture] of await inEveryTheme(large)) save(`${theme}.full`, picture);
  if (large === page) await page.setViewportSize(sizes.small);
  else await large.close();
}

async function resize(page: Page, size: { width: number; height: number }, whole?: string): Promise<void> {
  await page.setViewportSize(size);
  if (!whole) return;
  const hidden = await page.locator(whole).evaluate((element) => element.scrollHeight - element.clientHeight);
  if (hidden > 0) await page.setViewportSize({ ...size, height: size.height + hidden });
}

async function inEveryTheme(page: Page): Promise<Map<string, Buffer>> {
  const root = page.locator('html');
  const wear = (theme: string) => root.evaluate((element, name) => element.setAttribute('data-theme', name), theme);
  const before = (await root.getAttribute('data-theme')) ?? 'classic';
  const pictures = new Map<string, Buffer>();
  for (const theme of themes) {
    await wear(theme);
    pictures.set(theme, await page.screenshot({ animations: 'disabled' }));
  }
  await wear(before);
  return pictures;
}

function sideBySide(files: Buffer[]): Buffer {
  const pictures = files.map((file) => PNG.sync.read(file));
  const { width = 0, height = 0 } = pictures[0] ?? {};
  const sheet = new PNG({ width: width * pictures.length, height });
  for (const [index, picture] of pictures.entries()) PNG.bitblt(picture, sheet, 0, 0, width, height, index * width, 0);
  return PNG.sync.write(sheet);
}
