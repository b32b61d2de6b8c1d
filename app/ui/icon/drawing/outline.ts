export interface Point {
  x: number;
  y: number;
}

/** A straight line, or an arc of a circle. */
export interface Segment {
  from: Point;
  to: Point;
  arc?: { radius: number; isLarge: boolean; isClockwise: boolean };
}

/** What the pen draws without being lifted. */
interface Outline {
  segments: Segment[];
  isClosed: boolean;
}

const COMMAND = /([a-z])([^a-z]*)/gi;
const NUMBER = /-?(?:\d*\.\d+|\d+)/g;

/** Reads path data. The glyphs are drawn with ruler and compasses only, so other curves are refused. */
export function readPath(path: string): Outline[] {
  const outlines: Outline[] = [];
  let outline: Outline = { segments: [], isClosed: false };
  let pen: Point = { x: 0, y: 0 };
  const drawTo = (to: Point, arc?: Segment['arc']) => {
    if (Math.hypot(to.x - pen.x, to.y - pen.y) > 0.005) outline.segments.push({ from: pen, to, arc });
    pen = to;
  };

  for (const [, letter = '', values = ''] of path.matchAll(COMMAND)) {
    const numbers = values.match(NUMBER)?.map(Number) ?? [];
    const next = () => numbers.shift() ?? Number.NaN;
    let command = letter.toUpperCase();
    const isRelative = command !== letter;
    const nextX = () => next() + (isRelative ? pen.x : 0);
    const nextY = () => next() + (isRelative ? pen.y : 0);
    do {
      if (command === 'M') {
        pen = { x: nextX(), y: nextY() };
        outline = { segments: [], isClosed: false };
        outlines.push(outline);
        command = 'L';
      } else if (command === 'L') drawTo({ x: nextX(), y: nextY() });
      else if (command === 'H') drawTo({ x: nextX(), y: pen.y });
      else if (command === 'V') drawTo({ x: pen.x, y: nextY() });
      else if (command === 'A') {
        const [radius = 0, , , large, sweep] = numbers.splice(0, 5);
        drawTo({ x: nextX(), y: nextY() }, { radius, isLarge: large === 1, isClockwise: sweep === 1 });
      } else if (command === 'Z' && numbers.length === 0) {
        drawTo(outline.segments[0]?.from ?? pen);
        outline.isClosed = true;
      } else throw new Error(`A glyph cannot be drawn with "${letter}${values}"`);
    } while (numbers.length > 0);
  }
  return outlines;
}

export function writePath(outlines: readonly Outline[]): string {
  return outlines
    .map(({ segments, isClosed }) =>
      segments[0] ? `M${writePoint(segments[0].from)}${segments.map(writeSegment).join('')}${isClosed ? 'z' : ''}` : '',
    )
    .join('');
}

function writeSegment({ to, arc }: Segment): string {
  if (!arc) return `L${writePoint(to)}`;
  // Rounded down: a radius a hair too long visibly flattens a half circle, one too short is mended by the engine.
  const radius = Math.floor(arc.radius * 100 - 0.5) / 100;
  return `A${radius} ${radius} 0 ${Number(arc.isLarge)} ${Number(arc.isClockwise)} ${writePoint(to)}`;
}

function writePoint({ x, y }: Point): string {
  return `${Math.round(x * 100) / 100} ${Math.round(y * 100) / 100}`;
}
