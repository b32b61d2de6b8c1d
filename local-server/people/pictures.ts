/*
 * Draws avatars as SVG text: portraits for sample people, neutral figures for other names, and
 * initials on a coloured ground. A person's row index picks the colours and the row's hair style
 * picks the paths; frame wraps the result of each drawing.
 */
import { type Hair, samplePeople } from './samplePeople';

/**
 * Bare hex digits: users' records put 0x before them, the drawings a #. The four lists differ in
 * length, 8, 7, 5 and 6, so neighbours in the sample differ in each colour, and skin with hair
 * colour repeats only after 35 people.
 */
export const PERSON_COLORS = ['5b8def', '3fb68b', 'e8825a', '9b7be8', 'e56b8f', '3fa9c9', 'd9a03f', '6f86a8'];
const SKINS = ['f6d3b8', '8d5a3c', 'f1c7a6', 'e8b891', 'c68a5e', 'f8dcc6', 'd5a073'];
const HAIR_COLORS = ['c98f45', '221b1a', '5b3826', '3a2c26', '8f3f24'];
const SHIRTS = ['27364f', 'f4f6fa', '35524a', '5a3550', 'dfe7f3', '40444c'];

const SHORT = 'M41 56c-4-20 7-30 23-30s27 10 23 30c-2-8-4-13-8-15-9 3-21 3-30 0-4 2-6 7-8 15z';
const PARTED = 'M40 60c-3-22 8-34 24-34s27 12 24 34c-3-7-9-16-17-20-7 9-20 13-31 20z';
/**
 * Two half arcs, because an arc that ends where it starts draws nothing. circle(64, 23, 11) starts
 * at 53, goes 22 to the right and 22 back.
 */
const circle = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${radius * 2} 0a${radius} ${radius} 0 1 0 ${-radius * 2} 0z`;

/**
 * The part behind is painted before the head and the front part after it, so long hair falls
 * behind the neck.
 */
const HAIR: Record<Hair, { behind?: string; front: string }> = {
  long: { behind: 'M36 58c0-22 11-33 28-33s28 11 28 33l3 46H33z', front: PARTED },
  bob: { behind: 'M36 58c0-22 11-33 28-33s28 11 28 33c1 20 0 28-10 28H46c-10 0-11-8-10-28z', front: PARTED },
  bun: { behind: circle(64, 23, 11), front: PARTED },
  short: { front: SHORT },
  curly: {
    behind: [circle(42, 52, 10), circle(47, 36, 12), circle(64, 30, 13), circle(81, 36, 12), circle(86, 52, 10)].join(
      '',
    ),
    front: SHORT,
  },
  beard: { front: `${SHORT}M42 60c0 19 10 28 22 28s22-9 22-28c-3 7-6 10-10 9-7-3-17-3-24 0-4 1-7-2-10-9z` },
};

export function pick(colors: string[], index: number): string {
  return colors[index % colors.length] as string;
}

/** What users begin with. It says what it shows, because calls ask for everybody's picture as a group's. */
const NO_PICTURE = 'person';

/** The picture behind a stored name: a portrait for a sample person, a neutral figure or two for anything else. */
export function drawPicture(nameOnServer: string, kind: 'user' | 'room'): string {
  // An unknown name gives -1, and samplePeople[-1] is undefined, which leads on to the neutral
  // figures.
  const index = samplePeople.findIndex(([login]) => login === nameOnServer);
  const person = samplePeople[index];
  if (person) return drawPortrait(index, HAIR[person[3]]);
  const figure = (x: number, opacity: number) =>
    `<path fill="#fff" opacity="${opacity}" d="${circle(x, 50, 17)}M${x - 30} 98c0-18 13-26 30-26s30 8 30 26z"/>`;
  const isPerson = kind === 'user' || nameOnServer === NO_PICTURE;
  // The faded figure comes first, so that the full one at 52 overlaps it.
  return frame(isPerson ? '8c9bb0' : '5b8def', isPerson ? figure(64, 1) : figure(78, 0.6) + figure(52, 1));
}

/** Both are safe inside markup. */
export function drawInitials(color: string, initials: string): string {
  const place = 'x="64" y="64" text-anchor="middle" dominant-baseline="central"';
  return frame(color, `<text ${place} fill="#fff" font-family="sans-serif" font-size="52">${initials}</text>`);
}

function drawPortrait(index: number, hair: (typeof HAIR)[Hair]): string {
  const skin = pick(SKINS, index);
  const hairColor = pick(HAIR_COLORS, index);
  // The order is the order of painting: each shape covers those before it, so the face must follow
  // the neck, and the eyes the face.
  const shapes = [
    hair.behind ? `<path fill="#${hairColor}" d="${hair.behind}"/>` : '',
    `<path fill="#${pick(SHIRTS, index)}" d="M20 128c0-24 18-34 44-34s44 10 44 34z"/>`,
    `<path fill="#${skin}" d="M54 76h20v19c-4 10-16 10-20 0z"/>`,
    `<path opacity=".12" d="M54 76h20v11c-6 4-14 4-20 0z"/>`,
    `<ellipse fill="#${skin}" cx="64" cy="59" rx="22" ry="26"/>`,
    `<path fill="#${hairColor}" d="${hair.front}"/>`,
    `<path fill="#2a2220" d="${circle(55, 59, 2.2)}${circle(73, 59, 2.2)}"/>`,
    '<path fill="#fff" d="M57 71h14c-2 7-12 7-14 0z"/>',
  ];
  return frame(pick(PERSON_COLORS, index), shapes.join(''));
}

/**
 * The content goes in unescaped, so callers must pass finished markup. Coordinates run from 0 to
 * 128 and are shown at double size.
 */
function frame(background: string, content: string): string {
  const size = 'width="256" height="256" viewBox="0 0 128 128"';
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}><path fill="#${background}" d="M0 0h128v128H0z"/>${content}</svg>`;
}
