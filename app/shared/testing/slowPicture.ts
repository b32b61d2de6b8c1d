function segment(marker: number, ...content: number[]): number[] {
  return [0xff, marker, (content.length + 2) >> 8, (content.length + 2) & 0xff, ...content];
}

/** A grey JPEG stored in many layers that hold nothing: a few bytes each, and each costs the decoder a walk over all pixels. */
export function slowPicture(side: number, layers: number): Uint8Array<ArrayBuffer> {
  const blocks = Math.ceil(side / 8) ** 2;
  const noCodes = Array<number>(15).fill(0);
  const start = [
    ...[0xff, 0xd8],
    ...segment(0xdb, 0, ...Array<number>(64).fill(1)),
    ...segment(0xc2, 8, side >> 8, side & 0xff, side >> 8, side & 0xff, 1, 1, 0x11, 0),
    ...segment(0xc4, 0x00, 1, ...noCodes, 0),
    // One code of fifteen bits, "0" and fourteen digits, skips up to 32,767 blocks.
    ...segment(0xc4, 0x10, 1, ...noCodes, 0xe0),
    ...segment(0xda, 1, 1, 0, 0, 0, 0),
    ...Array<number>(Math.ceil(blocks / 8)).fill(0),
  ];
  const digits = `0${'1'.repeat(14)}`.repeat(Math.ceil(blocks / 32_767));
  const bytes = (digits.match(/.{1,8}/g) ?? []).map((byte) => Number.parseInt(byte.padEnd(8, '1'), 2));
  const layer = [...segment(0xda, 1, 1, 0, 1, 63, 0), ...bytes.flatMap((byte) => (byte === 0xff ? [byte, 0] : byte))];

  const content = new Uint8Array(start.length + layers * layer.length + 2);
  content.set(start);
  for (let index = 0; index < layers; index++) content.set(layer, start.length + index * layer.length);
  content.set([0xff, 0xd9], content.length - 2);
  return content;
}
