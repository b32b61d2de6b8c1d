/** The start of a VP8 packet (RFC 7741), as far as forwarding needs it. */
export interface Vp8Header {
  startsFrame: boolean;
  /** Pixels; only on the first packet of a key frame. */
  keyFrameArea?: number;
  /** Where the 15-bit picture id and the index of the temporal base layer stand, if they do. */
  pictureIdAt?: number;
  baseIndexAt?: number;
}

const KEY_FRAME_HEADER_BYTES = 10;
const PIECE_BYTES = 1100;

export function readVp8Header(payload: Buffer): Vp8Header {
  const byte = (index: number) => payload[index] ?? 0;
  const header: Vp8Header = { startsFrame: (byte(0) & 0x17) === 0x10 };
  const extensions = byte(0) & 0x80 ? byte(1) : 0;
  let next = byte(0) & 0x80 ? 2 : 1;
  if (extensions & 0x80) {
    const isLong = byte(next) & 0x80;
    if (isLong) header.pictureIdAt = next;
    next += isLong ? 2 : 1;
  }
  if (extensions & 0x40) header.baseIndexAt = next++;
  if (extensions & 0x30) next++;
  if (next >= payload.length) return { startsFrame: false };

  if (header.startsFrame && (byte(next) & 1) === 0 && payload.length >= next + KEY_FRAME_HEADER_BYTES) {
    header.keyFrameArea = (payload.readUInt16LE(next + 6) & 0x3fff) * (payload.readUInt16LE(next + 8) & 0x3fff);
  }
  return header;
}

export function cutVp8Frame(frame: Buffer, pictureId: number): Buffer[] {
  return Array.from({ length: Math.ceil(frame.length / PIECE_BYTES) }, (_, index) => {
    const header = [index === 0 ? 0x90 : 0x80, 0x80, 0x80 | ((pictureId >> 8) & 0x7f), pictureId & 0xff];
    return Buffer.concat([Buffer.from(header), frame.subarray(index * PIECE_BYTES, (index + 1) * PIECE_BYTES)]);
  });
}
