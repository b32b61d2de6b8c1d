type Context = OffscreenCanvasRenderingContext2D;

/** Keeps its canvases: a new pair for every frame would be the worker's main garbage. */
export class PictureScaler {
  private readonly source = openContext();
  private readonly target = openContext();

  scale(picture: ImageData, width: number, height: number): ImageData {
    if (picture.width === width && picture.height === height) return picture;
    clearTo(this.source, picture.width, picture.height);
    clearTo(this.target, width, height);
    this.source.putImageData(picture, 0, 0);
    this.target.drawImage(this.source.canvas, 0, 0, width, height);
    return this.target.getImageData(0, 0, width, height);
  }
}

function openContext(): Context {
  return new OffscreenCanvas(0, 0).getContext('2d', { willReadFrequently: true }) as Context;
}

/** Setting a size also clears. */
function clearTo({ canvas }: Context, width: number, height: number): void {
  Object.assign(canvas, { width, height });
}
