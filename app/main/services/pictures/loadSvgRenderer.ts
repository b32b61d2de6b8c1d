import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { MEDIUM_FONT_FILE, REGULAR_FONT_FILE, RENDERER_FILE } from './pictureFiles';

/** Gives the bytes of a PNG file of the picture's own size. */
export type SvgRenderer = (svg: string) => Uint8Array;

/** The library refuses to be initialised twice in a process. */
let initialized: Promise<void> | undefined;

export async function loadSvgRenderer(applicationFolder: string): Promise<SvgRenderer> {
  const read = (file: string) => readFile(join(applicationFolder, file));
  const [{ initWasm, Resvg }, code, ...fontBuffers] = await Promise.all([
    import('@resvg/resvg-wasm'),
    read(RENDERER_FILE),
    read(REGULAR_FONT_FILE),
    read(MEDIUM_FONT_FILE),
  ]);
  // Measured: optimising its code takes 60 MB that never come back, and makes a badge a tenth faster.
  setFlagsFromString('--liftoff-only');
  initialized ??= initWasm(code);
  await initialized;

  return (svg) => {
    const drawing = new Resvg(svg, { font: { fontBuffers, sansSerifFamily: 'Roboto' } });
    // Both live in the renderer's memory, which the garbage collector does not see.
    let picture: ReturnType<typeof drawing.render> | undefined;
    try {
      picture = drawing.render();
      return picture.asPng();
    } finally {
      picture?.free();
      drawing.free();
    }
  };
}
