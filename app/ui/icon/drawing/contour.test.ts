/*
 * Checks the computed outlines against the browser's own stroking, by testing a lattice of points
 * instead of comparing path strings. A glyph goes through contour to become an area, the untouched
 * glyph serves as the line, both are enlarged alike, and strayPoints collects the points on which
 * they disagree. A different but equally good way of writing the path therefore still passes. The
 * environment has to offer a working canvas, Path2D and DOMMatrix.
 */
import { expect, test } from 'vitest';
import { AT_SIGN, GEAR, HAND, HANDSET, MICROPHONE, PERSON, REPLY_ARROW, SHEET } from '../glyphs';
import { contour, placed } from '.';

const canvas = document.createElement('canvas').getContext('2d') as CanvasRenderingContext2D;
const ZOOM = 20;

/**
 * The zoom stands leftmost and so applies last, which keeps the lengths in the given transform in
 * glyph units: a shift of 11px ends up as 220. Only the points are transformed, never the pen,
 * whose width is set on the canvas.
 */
function enlarged(path: string, transform = ''): Path2D {
  const result = new Path2D();
  result.addPath(new Path2D(path), new DOMMatrix(`scale(${ZOOM}) ${transform}`));
  return result;
}

/** The points where an area differs from the engine's own line, by more than a tenth of a unit. */
function strayPoints(area: Path2D, line: Path2D): string[] {
  // The context is shared and the two widths alternate from point to point, so the line style is
  // set anew before each question.
  const isUnderPen = (width: number, x: number, y: number) => {
    Object.assign(canvas, { lineWidth: width * ZOOM, lineCap: 'round', lineJoin: 'round' });
    return canvas.isPointInStroke(line, x, y);
  };
  const strays: string[] = [];
  // Steps of 7 are 0.35 of a unit, which gives 69 by 69 points over the grid. The odd starting
  // values keep the points off edges that lie on whole enlarged pixels.
  for (let x = 0.37; x < 24 * ZOOM; x += 7) {
    for (let y = 0.61; y < 24 * ZOOM; y += 7) {
      // The pen is 1.5 wide. A point inside the area must lie under a pen of 1.7, and a point
      // outside must not lie under one of 1.3. Between 0.65 and 0.85 from the line either answer
      // passes, which leaves room for rounded coordinates.
      const isStray = canvas.isPointInPath(area, x, y) ? !isUnderPen(1.7, x, y) : isUnderPen(1.3, x, y);
      if (isStray) strays.push(`${x / ZOOM} ${y / ZOOM}`);
    }
  }
  return strays;
}

test.each([
  ['sharp corners', REPLY_ARROW],
  ['lines that meet', SHEET],
  ['arcs that meet without a line between them', MICROPHONE.body],
  ['a large arc', AT_SIGN],
  ['a closed and an open line', PERSON],
  ['a line that turns back on itself', HAND],
  ['corners tighter than the pen', GEAR],
])('a contour covers what the pen covers: %s', (_, path) => {
  expect(strayPoints(enlarged(contour(path)), enlarged(path))).toEqual([]);
});

test('a placed glyph lies where the same transform puts it', () => {
  const path = placed(HANDSET, { x: 11, y: 13, scale: 0.8, turn: 30, isMirrored: true });
  // Read from right to left, in the order that placed follows: the middle of the grid goes to the
  // origin, then come mirror and scale, the turn, and the shift. The line keeps its width of 1.5
  // on both sides of the comparison, although the glyph shrinks to 0.8.
  const transformed = enlarged(HANDSET, 'translate(11px, 13px) rotate(30deg) scale(-0.8, 0.8) translate(-12px, -12px)');
  expect(strayPoints(enlarged(contour(path)), transformed)).toEqual([]);
});

test('a curve that is no arc of a circle is refused rather than drawn wrongly', () => {
  // The move is read normally; the "c" matches no branch of readPath and reaches its throw. The
  // call sits in a function so that expect can catch the error.
  expect(() => contour('M0 0c1 1 2 2 3 0')).toThrow('cannot be drawn');
});
