/** What the script that makes the sample media and the messages that show them agree on. */
export const PICTURES = {
  lake: { width: 1280, height: 800 },
  cover: { width: 720, height: 1000 },
};

export const CLIP = { width: 640, height: 400, seconds: 4 };

export const MELODY_SECONDS = 6;

/** The further tunes, by their seconds. */
export const TUNES = { morning: 9, waltz: 12 };

const ALBUM_FRAMES = [
  { width: 1280, height: 800 },
  { width: 720, height: 1080 },
  { width: 1200, height: 900 },
  { width: 1600, height: 560 },
  { width: 900, height: 900 },
  { width: 1280, height: 720 },
  { width: 640, height: 1140 },
];
const TINY_FRAME = { width: 96, height: 72 };

/** The frames of the photo club's pictures, which are "album-0.jpg" and so on. */
export const ALBUM = Array.from({ length: 44 }, (_, index) =>
  index % 15 === 9 ? TINY_FRAME : (ALBUM_FRAMES[index % ALBUM_FRAMES.length] as typeof TINY_FRAME),
);

export const MOVING_PICTURE = { width: 320, height: 200 };

export const STICKERS = ['sun', 'tea'] as const;

const THUMB_SIDE = 320;

export function thumbFrameOf({ width, height }: { width: number; height: number }) {
  const scale = Math.min(1, THUMB_SIDE / Math.max(width, height));
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

export const mediaAddress = (fileName: string) => new URL(`./media/${fileName}`, import.meta.url);
