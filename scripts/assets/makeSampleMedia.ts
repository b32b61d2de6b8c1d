// Makes what the sample chats show and play. It needs Debian's ffmpeg: npx tsx scripts/assets/makeSampleMedia.ts
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { zipSync } from 'fflate';
import {
  ALBUM,
  CLIP,
  MELODY_SECONDS,
  MOVING_PICTURE,
  mediaAddress,
  PICTURES,
  STICKERS,
  TUNES,
  thumbFrameOf,
} from '../../local-server/samples/mediaFacts';
import { drawLandscape } from './landscapes';
import { sampleDrawings } from './sampleDrawings';

const CLIP_FRAMES_PER_SECOND = 20;

/** Plucked notes that wander over a scale of five, `stride` steps at a time. */
function plucked(keynoteHz: number, notesPerSecond: number, stride: number): string {
  // Counts the notes, steps through 0 to 4 and turns that into 0, 2, 5, 7 or 9 semitones. Stride 2
  // visits the steps as 0, 2, 4, 1, 3; a multiple of five would stay on one note.
  const pitch = `${keynoteHz}*pow(2,floor(mod(floor(t*${notesPerSecond})*${stride},5)*2.4+0.3)/12)`;
  // Zero at both ends of a note and loudest after about a tenth of it, which gives the quick pluck
  // and the slow fall. It also hides the restart of the sine.
  const fading = `sin(PI*pow(mod(t*${notesPerSecond},1),0.3))`;
  return `aevalsrc='0.3*sin(2*PI*${pitch}*mod(t,1/${notesPerSecond}))*${fading}':s=24000`;
}

const pathOf = (fileName: string) => fileURLToPath(mediaAddress(fileName));
/**
 * Splits at every space, so nothing passed here may contain one within an argument. Paths are
 * therefore added as separate items.
 */
const words = (options: string) => options.split(' ');

function make(fileName: string, args: string[], drawing?: string): void {
  // The drawing comes in through standard input. The frame size lets ffmpeg read it as one piece,
  // so a drawing has to stay below that many bytes.
  const source = drawing ? words('-f svg_pipe -frame_size 100000 -i -') : [];
  // Leaves out metadata and encoder marks, so that repeated runs with the same ffmpeg can give the
  // same files.
  const plain = words('-map_metadata -1 -fflags +bitexact -flags +bitexact');
  execFileSync('ffmpeg', [...words('-y -v error'), ...source, ...args, ...plain, pathOf(fileName)], { input: drawing });
}

function makePicture(name: string, frame: { width: number; height: number }, drawing: string): void {
  const { width, height } = thumbFrameOf(frame);
  make(`${name}.jpg`, words('-q:v 4'), drawing);
  // Scaled from the drawing, not from the finished JPEG, so it is compressed only once.
  make(`${name}-thumb.jpg`, words(`-vf scale=${width}:${height} -q:v 3`), drawing);
}

/** A slow approach to a picture, with a tune. */
function makeClip(fileName: string, picture: string, tune: string, codecs: string): void {
  // The picture is tripled first because the zoom moves in whole pixels, and smaller steps look
  // smoother. The zoom is 1 + frame / 250, so frame 50 shows 1.2. One still picture yields all the
  // frames, hence `d` is seconds times frame rate.
  const approach = [
    `scale=iw*3:-1,zoompan=z=1+on/250:x=(iw-iw/zoom)*0.6:y=(ih-ih/zoom)/2:s=${CLIP.width}x${CLIP.height}`,
    `d=${CLIP.seconds * CLIP_FRAMES_PER_SECOND}:fps=${CLIP_FRAMES_PER_SECOND}`,
  ].join(':');
  const sources = ['-i', pathOf(picture), '-i', pathOf(tune)];
  make(fileName, [...sources, ...words(`-vf ${approach} -t ${CLIP.seconds} -pix_fmt yuv420p ${codecs}`)]);
  // Takes the first frame of the finished clip, so it must come second; clip.webm gives
  // clip-preview.jpg.
  make(fileName.replace(/\.\w+$/, '-preview.jpg'), ['-i', pathOf(fileName), ...words('-frames:v 1 -q:v 4')]);
}

// Pictures come before the clips and the GIF, which read lake.jpg and album-28.jpg back from disk.
for (const name of Object.keys(PICTURES) as (keyof typeof PICTURES)[]) {
  makePicture(name, PICTURES[name], sampleDrawings[name]);
}
for (const [index, frame] of ALBUM.entries()) makePicture(`album-${index}`, frame, drawLandscape(index, frame));
// The SVG decoder delivers colours already multiplied by their opacity, while PNG stores them
// plain; without this step soft edges would turn dark.
for (const name of STICKERS) make(`${name}.png`, words('-vf unpremultiply=inplace=1'), sampleDrawings[name]);

make('melody.mp3', words(`-f lavfi -i ${plucked(330, 3, 2)} -t ${MELODY_SECONDS} -b:a 32k`));
make('morning.mp3', words(`-f lavfi -i ${plucked(392, 4, 3)} -t ${TUNES.morning} -b:a 32k`));
make('waltz.mp3', words(`-f lavfi -i ${plucked(262, 2, 4)} -t ${TUNES.waltz} -b:a 32k`));

makeClip('clip.webm', 'lake.jpg', 'melody.mp3', '-c:v libvpx -b:v 150k -c:a libopus -b:a 24k');
makeClip('flight.mp4', 'album-28.jpg', 'morning.mp3', '-c:v libx264 -crf 26 -c:a aac -b:a 32k -movflags +faststart');

/**
 * Over the two seconds the crop sways once sideways, between 4 and 76, and twice up and down,
 * between 19 and 31, so the loop closes.
 */
const swaying = `scale=400:250,crop=${MOVING_PICTURE.width}:${MOVING_PICTURE.height}:40+36*sin(PI*t):25+6*sin(2*PI*t)`;
/**
 * The stream is split because one copy is used up to choose the 96 colours that the other is then
 * painted with.
 */
const fewColors = 'split[a][b];[a]palettegen=96[p];[b][p]paletteuse=dither=bayer';
make('sailing.gif', [...words('-loop 1 -framerate 10 -t 2 -i'), pathOf('lake.jpg'), '-vf', `${swaying},${fewColors}`]);

const stickerFiles = STICKERS.map((name) => [`${name}.png`, readFileSync(pathOf(`${name}.png`))]);
// The fixed time keeps the archive from changing when the stickers have not.
writeFileSync(pathOf('stickers.zip'), zipSync(Object.fromEntries(stickerFiles), { mtime: '2025-01-01T12:00' }));
