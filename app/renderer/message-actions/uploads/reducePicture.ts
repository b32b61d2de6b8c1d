import type { FileFrame } from '../../records/messages';

const LONG_SIDE_PX = 256;

export interface ReducedPicture {
  /** Always PNG bytes, whatever its name and type say. */
  file: File;
  frame: FileFrame;
}

/** A canvas with the picture at the size of a preview. Smaller pictures are enlarged. */
export function capture(source: CanvasImageSource, { width, height }: FileFrame): HTMLCanvasElement {
  if (!width || !height) throw new Error('The picture has no size');
  const scale = Math.max(width, height) / LONG_SIDE_PX;
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width / scale));
  canvas.height = Math.max(1, Math.round(height / scale));
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, 0, 0, canvas.width, canvas.height);
  return canvas;
}

export async function toReducedPicture(canvas: HTMLCanvasElement, name: string, type: string): Promise<ReducedPicture> {
  const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!png) throw new Error('The preview could not be encoded');
  return { file: new File([png], name, { type }), frame: { width: canvas.width, height: canvas.height } };
}
