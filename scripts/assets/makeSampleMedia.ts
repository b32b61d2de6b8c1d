// Makes what the sample chats show and play. It needs Debian's ffmpeg: npx tsx scripts/assets/makeSampleMedia.ts
import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import {
  CLIP,
  MELODY_SECONDS,
  mediaAddress,
  PICTURES,
  STICKERS,
  thumbFrameOf,
} from '../../local-server/samples/mediaFacts';
import { sampleDrawings } from './sampleDrawings';

const CLIP_FRAMES_PER_SECOND = 20;

/** Plucked notes, three a second, that wander over a scale of five. */
const PITCH = '330*pow(2,floor(mod(floor(t*3)*2,5)*2.4+0.3)/12)';
const MELODY = `aevalsrc='0.3*sin(2*PI*${PITCH}*mod(t,1/3))*sin(PI*pow(mod(t*3,1),0.3))':s=24000`;

const pathOf = (fileName: string) => fileURLToPath(mediaAddress(fileName));
const words = (options: string) => options.split(' ');

function make(fileName: string, args: string[], drawing?: string): void {
  const source = drawing ? words('-f svg_pipe -frame_size 100000 -i -') : [];
  const plain = words('-map_metadata -1 -fflags +bitexact -flags +bitexact');
  execFileSync('ffmpeg', [...words('-y -v error'), ...source, ...args, ...plain, pathOf(fileName)], { input: drawing });
}

for (const name of Object.keys(PICTURES) as (keyof typeof PICTURES)[]) {
  const { width, height } = thumbFrameOf(PICTURES[name]);
  make(`${name}.jpg`, words('-q:v 4'), sampleDrawings[name]);
  make(`${name}-thumb.jpg`, words(`-vf scale=${width}:${height} -q:v 3`), sampleDrawings[name]);
}

for (const name of STICKERS) make(`${name}.png`, words('-vf unpremultiply=inplace=1'), sampleDrawings[name]);

make('melody.mp3', words(`-f lavfi -i ${MELODY} -t ${MELODY_SECONDS} -b:a 32k`));

const approach = [
  `scale=iw*3:-1,zoompan=z=1+on/250:x=(iw-iw/zoom)*0.6:y=(ih-ih/zoom)/2:s=${CLIP.width}x${CLIP.height}`,
  `d=${CLIP.seconds * CLIP_FRAMES_PER_SECOND}:fps=${CLIP_FRAMES_PER_SECOND}`,
].join(':');
make('clip.webm', [
  ...['-i', pathOf('lake.jpg'), '-i', pathOf('melody.mp3')],
  ...words(`-vf ${approach} -t ${CLIP.seconds} -pix_fmt yuv420p -c:v libvpx -b:v 150k -c:a libopus -b:a 24k`),
]);
make('clip-preview.jpg', ['-i', pathOf('clip.webm'), ...words('-frames:v 1 -q:v 4')]);
