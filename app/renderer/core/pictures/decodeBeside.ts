const PATIENCE_MS = 10_000;

/**
 * What a canvas can draw of a loaded picture at once: some pictures of few bytes would else stop the page for minutes.
 * Only drawings (SVG) cannot be decoded beside it.
 */
export function decodeBeside(picture: HTMLImageElement, content: Blob): Promise<HTMLImageElement | ImageBitmap> {
  if (content.type.includes('svg')) return Promise.resolve(picture);
  return new Promise((resolve, reject) => {
    createImageBitmap(content).then(resolve, reject);
    setTimeout(() => reject(new Error('It takes too long to decode')), PATIENCE_MS);
  });
}
