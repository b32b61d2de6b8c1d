/*
 * Copies the renderer and fonts out of the installed packages, then uses them to draw the logos
 * and favicons as PNG files in the application folder. The small sizes are drawn one by one from
 * the same icon, not scaled from a large picture.
 */
import { cpSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { ApplicationIcon } from '../../app/main/services/pictures/ApplicationIcon';
import { loadSvgRenderer } from '../../app/main/services/pictures/loadSvgRenderer';
import {
  MEDIUM_FONT_FILE,
  PLAIN_LOGOS,
  REGULAR_FONT_FILE,
  RENDERER_FILE,
} from '../../app/main/services/pictures/pictureFiles';
import { projectFolder } from '../paths';

/**
 * Keys are places in the application folder, values are paths under node_modules. The licence is
 * laid beside the fonts that it covers.
 */
const PACKAGE_FILES = {
  [RENDERER_FILE]: '@resvg/resvg-wasm/index_bg.wasm',
  [REGULAR_FONT_FILE]: '@expo-google-fonts/roboto/400Regular/Roboto_400Regular.ttf',
  [MEDIUM_FONT_FILE]: '@expo-google-fonts/roboto/500Medium/Roboto_500Medium.ttf',
  [join(dirname(REGULAR_FONT_FILE), 'LICENSE')]: '@expo-google-fonts/roboto/LICENSE_FONT',
};

const FAVICON_SIZES = [16, 96, 194];
const ICON_FILE_SIZE = 48;

/** Lays the host's renderer and fonts into the application's folder, and draws the plain logos and favicons with them. */
export async function buildPictures(folder: string): Promise<void> {
  for (const [file, source] of Object.entries(PACKAGE_FILES)) {
    cpSync(join(projectFolder, 'node_modules', source), join(folder, file));
  }
  // Has to follow the copying above, because the renderer is loaded from the folder that was just
  // filled.
  const render = await loadSvgRenderer(folder);
  for (const { file, ...logo } of PLAIN_LOGOS) {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), render(ApplicationIcon(logo)));
  }
  const favicons = join(folder, 'pages/assets/images/favicons');
  const drawLogo = (size: number) => render(ApplicationIcon({ size }));
  mkdirSync(favicons, { recursive: true });
  for (const size of FAVICON_SIZES) writeFileSync(join(favicons, `favicon-${size}x${size}.png`), drawLogo(size));
  writeFileSync(join(favicons, 'favicon.ico'), iconFileOf(drawLogo(ICON_FILE_SIZE), ICON_FILE_SIZE));
}

/** An icon file with a single PNG in it: one plane of 32 bits, right behind the header. */
function iconFileOf(png: Uint8Array, size: number): Buffer {
  // Six bytes of file header and one entry of sixteen make 22. Width and height have a single byte
  // each, which 48 fits.
  const header = Buffer.from([0, 0, 1, 0, 1, 0, size, size, 0, 0, 1, 0, 32, 0, 0, 0, 0, 0, 0, 0, 0, 0]);
  // The entry's last two fields are the picture's length and its offset: a PNG of 1000 bytes gives
  // 1000 at byte 14 and 22 at byte 18, in a file of 1022 bytes.
  header.writeUInt32LE(png.length, 14);
  header.writeUInt32LE(header.length, 18);
  return Buffer.concat([header, png]);
}
