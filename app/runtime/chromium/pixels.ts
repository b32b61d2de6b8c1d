import type { Image, Size } from '../api';

/** Four bytes a pixel: red, green, blue, opacity. */
export interface Pixels extends Size {
  data: Buffer;
}

export async function pixelsOf({ png }: Image): Promise<Pixels> {
  if (png.length === 0) return { width: 0, height: 0, data: Buffer.alloc(0) };
  const { PNG } = await import('pngjs');
  return PNG.sync.read(Buffer.from(png));
}

export async function imageOf({ width, height, data }: Pixels): Promise<Image> {
  const { PNG } = await import('pngjs');
  return { png: PNG.sync.write(Object.assign(new PNG({ width, height }), { data }), { filterType: 1 }) };
}

/** Opacity first, as icons travel on X11 and on the bus; in the network's byte order. */
export function argbOf({ data }: Pixels): Buffer {
  const argb = Buffer.alloc(data.length);
  for (let at = 0; at < data.length; at += 4) {
    const rgba = data.readUInt32BE(at);
    argb.writeUInt32BE(((rgba >>> 8) | (rgba << 24)) >>> 0, at);
  }
  return argb;
}

/** Keeps the proportions; each new pixel is the mean of those that it covers. */
export function shrunkTo(source: Pixels, limit: Size): Pixels {
  const step = Math.max(source.width / limit.width, source.height / limit.height);
  if (step <= 1) return source;
  const width = Math.max(1, Math.floor(source.width / step));
  const height = Math.max(1, Math.floor(source.height / step));
  const data = Buffer.alloc(width * height * 4);
  for (let at = 0; at < data.length; at++) {
    const column = (at >> 2) % width;
    const row = Math.floor((at >> 2) / width);
    const right = Math.min(source.width, Math.floor((column + 1) * step));
    const bottom = Math.min(source.height, Math.floor((row + 1) * step));
    let sum = 0;
    let count = 0;
    for (let y = Math.floor(row * step); y < bottom; y++) {
      for (let x = Math.floor(column * step); x < right; x++, count++) {
        sum += source.data[(y * source.width + x) * 4 + (at & 3)] ?? 0;
      }
    }
    data[at] = sum / count;
  }
  return { width, height, data };
}
