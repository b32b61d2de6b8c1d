/**
 * Pairs a canvas with its 2D context, so that the helpers can fill a whole layer without being
 * told its size. They put compositing and filter back to the defaults after drawing, and later
 * calls rely on it: a blur left on would soften every following `drawOver`.
 */
export interface DrawingLayer {
  canvas: HTMLCanvasElement;
  context: CanvasRenderingContext2D;
}

export function layerOf(canvas: HTMLCanvasElement): DrawingLayer {
  // The flag suits layers whose pixels are read back by `getImageData` frame after frame.
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('The engine gives no drawing context');
  return { canvas, context };
}

export function clear({ canvas, context }: DrawingLayer): void {
  context.clearRect(0, 0, canvas.width, canvas.height);
}

/** Stretches the picture over the whole layer. */
export function drawOver(
  { canvas, context }: DrawingLayer,
  picture: CanvasImageSource,
  operation: GlobalCompositeOperation = 'source-over',
): void {
  context.globalCompositeOperation = operation;
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  context.globalCompositeOperation = 'source-over';
}

export function drawBlurred(
  layer: DrawingLayer,
  picture: CanvasImageSource,
  radius: number,
  operation?: GlobalCompositeOperation,
): void {
  layer.context.filter = `blur(${radius}px)`;
  drawOver(layer, picture, operation);
  layer.context.filter = 'none';
}

/** Keeps each pixel's colour, however faint it was. */
export function makeOpaque({ canvas, context }: DrawingLayer): void {
  const picture = context.getImageData(0, 0, canvas.width, canvas.height);
  // Alpha is every fourth byte, from index 3 on. A faint pixel keeps its colour at 255; a fully
  // clear one turns black.
  for (let index = 3; index < picture.data.length; index += 4) picture.data[index] = 255;
  context.putImageData(picture, 0, 0);
}
