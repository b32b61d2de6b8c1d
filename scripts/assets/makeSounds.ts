// Synthesises the four shipped sounds; needs ffmpeg: npx tsx scripts/assets/makeSounds.ts
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { projectFolder } from '../paths';

const SAMPLE_RATE = 44_100;
const ATTACK_SECONDS = 0.006;
const FADE_SECONDS = 0.12;

/** Overtones that die away sooner than the base tone make a soft mallet of a sine. */
const PARTIALS = [
  { ratio: 1, level: 1, damping: 1 },
  { ratio: 2, level: 0.22, damping: 1.8 },
  { ratio: 4, level: 0.07, damping: 4 },
];

/** The pitch counts semitones from the A of 440 Hz. */
type Note = [startSeconds: number, pitch: number];

/**
 * `decaySeconds` is the time in which the base tone falls to about 37 percent; `peak` is the
 * loudest level of the finished sound, with 1 as full scale.
 */
interface Tune {
  seconds: number;
  decaySeconds: number;
  peak: number;
  notes: Note[];
}

/**
 * Spaces pitches evenly: a start of 0.01 and a step of 0.085 with 10 and 15 give notes at 0.01 and
 * 0.095. Notes may ring into each other.
 */
const phrase = (startSeconds: number, stepSeconds: number, pitches: number[]): Note[] =>
  pitches.map((pitch, index) => [startSeconds + index * stepSeconds, pitch]);

const TUNES: Record<string, Tune> = {
  notification: { seconds: 0.65, decaySeconds: 0.11, peak: 0.4, notes: phrase(0.01, 0.085, [10, 15]) },
  startCall: { seconds: 0.9, decaySeconds: 0.14, peak: 0.4, notes: phrase(0.01, 0.11, [3, 7, 10]) },
  finishCall: { seconds: 0.9, decaySeconds: 0.14, peak: 0.4, notes: phrase(0.01, 0.13, [10, 7, 3]) },
  // It begins and ends in silence, so its seam cannot click.
  ringtone: {
    seconds: 3.2,
    decaySeconds: 0.17,
    peak: 0.55,
    notes: [...phrase(0.05, 0.15, [3, 10, 7, 15]), ...phrase(0.95, 0.15, [5, 12, 10, 15])],
  },
};

function strike(pitch: number, age: number, decaySeconds: number): number {
  // A note that has not begun adds nothing; with a negative age the decay would grow instead.
  if (age <= 0) return 0;
  // Twelve semitones double the frequency: pitch 3 is about 523 Hz, 12 is 880.
  const turn = 2 * Math.PI * 440 * 2 ** (pitch / 12) * age;
  const tone = PARTIALS.reduce(
    (sum, { ratio, level, damping }) =>
      sum + level * Math.sin(turn * ratio) * Math.exp((-age * damping) / decaySeconds),
    0,
  );
  // The short rise avoids a click at the start of the note.
  return tone * Math.min(1, age / ATTACK_SECONDS);
}

function synthesise({ seconds, decaySeconds, peak, notes }: Tune): Float32Array {
  const samples = Float32Array.from({ length: Math.round(seconds * SAMPLE_RATE) }, (_sample, index) => {
    const time = index / SAMPLE_RATE;
    const chord = notes.reduce((sum, [start, pitch]) => sum + strike(pitch, time - start, decaySeconds), 0);
    // Full level until the last 0.12 seconds, then a straight fade: 0.06 seconds before the end
    // the factor is one half.
    return chord * Math.min(1, (seconds - time) / FADE_SECONDS);
  });
  const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  // Overlapping notes can add up to more than 1, so the sum is scaled to `peak` at the end. This
  // needs a tune with some sound in it, since silence would mean dividing by zero.
  return samples.map((sample) => (sample * peak) / loudest);
}

// The key of a tune becomes its file name.
for (const [name, tune] of Object.entries(TUNES)) {
  const file = join(projectFolder, `assets/sounds/${name}.mp3`);
  const settings = `-y -v error -f f32le -ar ${SAMPLE_RATE} -ac 1 -i - -b:a 96k -bitexact -id3v2_version 0`;
  // Passes the raw 32-bit floats, which `f32le` describes on a little-endian machine. The path is
  // added after the split, so spaces in it do no harm.
  execFileSync('ffmpeg', [...settings.split(' '), file], { input: Buffer.from(synthesise(tune).buffer) });
}
