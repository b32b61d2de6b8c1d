/** A clip is its encoded frames, each behind its length in four bytes. Only the first picture is a key frame. */
export function packFrames(frames: Uint8Array[]): Buffer {
  return Buffer.concat(
    frames.flatMap((frame) => {
      const length = Buffer.alloc(4);
      length.writeUInt32BE(frame.length);
      return [length, frame];
    }),
  );
}

export function unpackFrames(file: Buffer): Buffer[] {
  const frames: Buffer[] = [];
  for (let at = 0; at < file.length; at += 4 + file.readUInt32BE(at)) {
    frames.push(file.subarray(at + 4, at + 4 + file.readUInt32BE(at)));
  }
  return frames;
}

export const clipAddress = (name: string) => new URL(`./clips/${name}.frames`, import.meta.url);

export const FRAMES_PER_SECOND = { person: 24, slides: 4 };
export const VOICES = ['voice-low', 'voice-middle', 'voice-high'];
