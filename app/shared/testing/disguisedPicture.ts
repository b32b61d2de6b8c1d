/** The same JPEG, which says by its resolution that it is much smaller. The engine believes it. */
export function disguisedPicture(jpeg: Uint8Array, side: number, claimedSide: number): Uint8Array<ArrayBuffer> {
  const details = new DataView(new ArrayBuffer(100));
  const writeEntries = (start: number, entries: [tag: number, type: number, value: number][]) => {
    details.setUint16(start, entries.length);
    for (const [index, [tag, type, value]] of entries.entries()) {
      const at = start + 2 + index * 12;
      details.setUint16(at, tag);
      details.setUint16(at + 2, type);
      details.setUint32(at + 4, 1);
      details.setUint32(at + 8, type === 3 ? value << 16 : value);
    }
  };
  details.setUint32(0, 0x4d4d002a);
  details.setUint32(4, 8);
  writeEntries(8, [
    [0x11a, 5, 62],
    [0x11b, 5, 62],
    [0x128, 3, 2],
    [0x8769, 4, 70],
  ]);
  details.setUint32(62, 72 * side);
  details.setUint32(66, claimedSide);
  writeEntries(70, [
    [0xa002, 4, claimedSide],
    [0xa003, 4, claimedSide],
  ]);
  const start = [0xff, 0xd8, 0xff, 0xe1, 0, details.byteLength + 8, ...new TextEncoder().encode('Exif\0\0')];
  return new Uint8Array([...start, ...new Uint8Array(details.buffer), ...jpeg.subarray(2)]);
}
