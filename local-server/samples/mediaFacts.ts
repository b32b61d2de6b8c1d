/** What the script that makes the sample media and the messages that show them agree on. */
export const PICTURES = {
  lake: { width: 1280, height: 800 },
  cover: { width: 720, height: 1000 },
};

export const CLIP = { width: 640, height: 400, seconds: 4 };

export const MELODY_SECONDS = 6;

export const STICKERS = ['sun', 'tea'] as const;

const THUMB_SIDE = 320;

export function thumbFrameOf({ width, height }: { width: number; height: number }) {
  const scale = THUMB_SIDE / Math.max(width, height);
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

export const mediaAddress = (fileName: string) => new URL(`./media/${fileName}`, import.meta.url);
