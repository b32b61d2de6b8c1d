const ONE_PIXEL = 'R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** A GIF of 43 bytes, however many pixels it has. */
export function blankPicture(width: number, height: number): Uint8Array<ArrayBuffer> {
  const content = Uint8Array.from(atob(ONE_PIXEL), (character) => character.charCodeAt(0));
  const fields = new DataView(content.buffer);
  fields.setUint16(6, width, true);
  fields.setUint16(8, height, true);
  return content;
}
