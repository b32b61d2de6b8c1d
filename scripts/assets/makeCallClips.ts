// Makes the clips that sample people play in calls: npx tsx scripts/assets/makeCallClips.ts
import { writeFileSync } from 'node:fs';
import { chromium, type Page } from 'playwright';
import { OpusCodec, SOUND_FRAME_SAMPLES } from '../../local-server/media/forwarding/OpusCodec';
import { clipAddress, FRAMES_PER_SECOND, packFrames, VOICES } from '../../local-server/media/samples/clipFile';
import { drawPicture } from '../../local-server/people/pictures';
import { samplePeople } from '../../local-server/people/samplePeople';
import { chromiumProgram } from '../chromiumProgram';
import { drawPersonInRoom, drawSlide, hum } from './callScenes';

const PERSON_SECONDS = 4;
const SLIDES_SECONDS = 12;
const VOICE_SECONDS = 7;

const save = (name: string, frames: Uint8Array[]) => writeFileSync(clipAddress(name), packFrames(frames));
/**
 * Stops one step short of 1: four moments are 0, 0.25, 0.5 and 0.75. Moment 1 would repeat the
 * first frame when the clip loops.
 */
const moments = (count: number) => Array.from({ length: count }, (_, index) => index / count);

// Each voice hums 45 Hz above the one before, starting at 125. `encodeSound` can be called here
// because function declarations are hoisted; `save` has to be defined above.
for (const [index, name] of VOICES.entries()) save(name, encodeSound(hum(125 + 45 * index, VOICE_SECONDS)));

const browser = await chromium.launch({ executablePath: chromiumProgram() });
try {
  const page = await browser.newPage();
  // The encoder exists only on a secure origin.
  await page.route('**', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  // Browsers treat localhost as secure even over plain http. The route above answers the request,
  // so no server has to be running.
  await page.goto('http://localhost/');
  for (const [login] of samplePeople) {
    const portrait = drawPicture(login, 'user');
    const drawings = moments(PERSON_SECONDS * FRAMES_PER_SECOND.person).map((at) => drawPersonInRoom(portrait, at));
    save(login, await encodePictures(page, drawings, FRAMES_PER_SECOND.person, 90_000));
  }
  const slides = moments(SLIDES_SECONDS * FRAMES_PER_SECOND.slides).map(drawSlide);
  save('slides', await encodePictures(page, slides, FRAMES_PER_SECOND.slides, 150_000));
} finally {
  await browser.close();
}

/**
 * One codec takes the whole hum in order, since Opus carries state from frame to frame. A
 * remainder shorter than a frame is left out.
 */
function encodeSound(samples: Int16Array): Buffer[] {
  const codec = new OpusCodec();
  return Array.from({ length: samples.length / SOUND_FRAME_SAMPLES }, (_, index) =>
    codec.encode(samples.slice(index * SOUND_FRAME_SAMPLES, (index + 1) * SOUND_FRAME_SAMPLES)),
  );
}

async function encodePictures(page: Page, drawings: string[], framerate: number, bitrate: number) {
  // The function runs inside the page and cannot see this module's variables, so everything it
  // needs is passed as its argument.
  const frames = await page.evaluate(
    async ({ drawings, framerate, bitrate }) => {
      const encoded: Uint8Array[] = [];
      const encoder = new VideoEncoder({
        output(chunk) {
          const bytes = new Uint8Array(chunk.byteLength);
          chunk.copyTo(bytes);
          encoded.push(bytes);
        },
        error: reportError,
      });
      for (const [index, drawing] of drawings.entries()) {
        const image = new Image();
        image.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
        await image.decode();
        const { width, height } = image;
        // Configured once, with the size of the first drawing, so the drawings of a clip should
        // share one size.
        if (index === 0) encoder.configure({ codec: 'vp8', width, height, framerate, bitrate });
        const canvas = new OffscreenCanvas(width, height);
        canvas.getContext('2d')?.drawImage(image, 0, 0);
        // Times are in microseconds: at 10 frames a second, frame 3 starts at 300,000.
        const frame = new VideoFrame(canvas, { timestamp: (index * 1e6) / framerate, duration: 1e6 / framerate });
        // Only the first frame is requested as a key frame; the later ones may build on those
        // before them, so decoding has to start at the beginning.
        encoder.encode(frame, { keyFrame: index === 0 });
        // Gives back the picture's memory at once; the encoder holds its own reference.
        frame.close();
      }
      // Encoding is asynchronous, and the last chunks arrive only during the flush.
      await encoder.flush();
      return encoded;
    },
    { drawings, framerate, bitrate },
  );
  // An encoder may skip frames to hold its bitrate. Only the bytes are kept, without timestamps,
  // so a gap could not be noticed later.
  if (frames.length !== drawings.length) throw new Error('The encoder dropped frames');
  return frames;
}
