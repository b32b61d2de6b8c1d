/**
 * Turns a moment between 0 and 1 into an SVG frame as text, and a pitch into raw sound samples.
 * Both drawing functions depend on nothing but their arguments, so makeCallClips can ask for
 * evenly spaced moments and encode them in order. The motions complete whole cycles between 0 and
 * 1, which lets a clip repeat without a jump. Sound is computed sample by sample, with no state
 * carried between samples.
 */
const SAMPLE_RATE = 48_000;

const TURN = 2 * Math.PI;

function svg(width: number, height: number, content: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-family="sans-serif">${content}</svg>`;
}

/** The figure of a portrait, swaying and blinking before a wall of its colour. `at` runs from 0 to 1 and loops. */
export function drawPersonInRoom(portrait: string, at: number): string {
  // The order of shapes in the portrait is a contract: the first path or ellipse is its
  // background, the last two are eyes and mouth. Elements with other tags are not picked up.
  const [background = '', ...shapes] = portrait.match(/<(?:path|ellipse) [^>]*\/>/g) ?? [];
  const wall = /fill="([^"]+)"/.exec(background)?.[1];
  // splice also removes the two from `shapes`, so the eyes are not drawn a second time,
  // unsquashed, with the rest of the figure.
  const [eyes, mouth] = shapes.splice(-2);
  // One blink around 0.6: there the eyes shrink to 0.15 of their height, and they are fully open
  // again about 0.028 away on either side.
  const openness = Math.min(Math.abs(at - 0.6) * 30 + 0.15, 1);
  const sway = Math.sin(at * TURN);
  return svg(
    640,
    360,
    `<rect width="640" height="360" fill="${wall}"/>
    <g fill="#fff" opacity=".22">
      <path d="M48 52h62v66H48zM118 52h62v66h-62zM48 126h62v66H48zM118 126h62v66h-62z"/>
      <path d="M478 150h124v8H478zM488 104h14v46h-14zM506 114h12v36h-12zM522 98h16v52h-16zM560 128h28l-4 22h-20z"/>
      <path d="M574 126c-18-6-20-22-16-32 12 4 16 16 16 32 0-18 6-30 18-34 4 14-2 28-18 34z"/>
    </g>
    <path d="M0 300h640v60H0z" opacity=".1"/>
    <g transform="translate(${320 + 7 * sway} ${378 + 2.5 * Math.sin(2 * at * TURN)}) rotate(${2.2 * sway}) scale(2.9) translate(-64 -128)">
      ${shapes.join('')}${mouth}
      <g transform="translate(0 59) scale(1 ${openness}) translate(0 -59)">${eyes}</g>
    </g>`,
  );
}

const SLIDES = [
  { title: 'Orders by quarter', bars: [180, 240, 310, 380] },
  { title: 'Days until delivery', bars: [360, 300, 220, 150] },
  { title: 'Customers who came back', bars: [200, 210, 290, 400] },
];

/** A few charts in turn, with a pointer that wanders over them. */
export function drawSlide(at: number): string {
  // `at` has to stay below 1: 0.99 gives slide 2, but 1 would give 3, past the last slide.
  const position = Math.floor(at * SLIDES.length);
  const { title, bars } = SLIDES[position] as (typeof SLIDES)[number];
  const columns = bars.map(
    (height, index) =>
      `<rect x="${200 + index * 240}" y="${600 - height}" width="160" height="${height}" rx="10" fill="#5b8def"/>
      <text x="${280 + index * 240}" y="645" font-size="28" text-anchor="middle" fill="#55627a">Q${index + 1}</text>`,
  );
  // The pointer makes one sideways swing per slide, so at each change of slide it is back at 640,
  // 450.
  const pointer = `translate(${640 + 380 * Math.sin(3 * at * TURN)} ${380 + 70 * Math.cos(6 * at * TURN)})`;
  return svg(
    1280,
    720,
    `<rect width="1280" height="720" fill="#f7f9fc"/>
    <text x="100" y="120" font-size="56" font-weight="bold" fill="#27364f">${title}</text>
    <text x="1180" y="690" font-size="22" text-anchor="end" fill="#55627a">${position + 1} / ${SLIDES.length}</text>
    ${columns.join('')}
    <path transform="${pointer}" d="M0 0v34l9-8 6 14 7-3-6-14h12z" fill="#27364f" stroke="#fff" stroke-width="2"/>`,
  );
}

/** Two soft hummed phrases, then silence for somebody else's turn. */
export function hum(pitchHz: number, seconds: number): Int16Array {
  const melody = [1, 1.125, 1.25, 1.125, 0, 1.25, 1.5, 1.25, 1];
  const noteSeconds = 0.34;
  return Int16Array.from({ length: seconds * SAMPLE_RATE }, (_, index) => {
    const time = index / SAMPLE_RATE;
    // Phase restarts with each note. The fifth entry is a rest, and past the ninth, after 3.06
    // seconds, the lookup falls back to 0, which gives silence.
    const phase = TURN * pitchHz * (melody[Math.floor(time / noteSeconds)] ?? 0) * (time % noteSeconds);
    // The swell is zero where notes meet, which hides the jump in phase.
    const swell = Math.sin((Math.PI * (time % noteSeconds)) / noteSeconds);
    // The three levels add up to at most 1.55, so a sample stays within 6510, well inside 16 bits.
    return 4200 * swell * (Math.sin(phase) + 0.4 * Math.sin(2 * phase) + 0.15 * Math.sin(3 * phase));
  });
}
