/** Settles when the drawing has been painted. The side is that of a window, as some effects cost more the larger they are. */
export async function drawOnce(address: string): Promise<void> {
  const picture = Object.assign(new Image(), { src: address });
  await picture.decode();
  const side = 1000;
  const context = new OffscreenCanvas(side, side).getContext('2d', { willReadFrequently: true });
  context?.drawImage(picture, 0, 0, side, side);
  context?.getImageData(0, 0, 1, 1);
}
