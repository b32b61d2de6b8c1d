import { type Point, readPath, type Segment, writePath } from './outline';
import { PEN_WIDTH } from './pen';

/**
 * The area that a round pen covers along a path. Many icons look like lines, yet the styles recolour their fill.
 * The area is wound clockwise, so it merges with other contours and with clockwise shapes in the same path.
 */
export function contour(path: string, width = PEN_WIDTH): string {
  const loops = readPath(path).flatMap(({ segments, isClosed }) => {
    const back = segments.map(reversed).reverse();
    // An open line is walked there and back: the two about-turns become its round ends.
    return isClosed ? [segments, back] : [[...segments, ...back]];
  });
  return writePath(loops.map((loop) => ({ segments: leftEdge(loop, width / 2), isClosed: true })));
}

/** A clockwise shape, grown to the size that it has when it is drawn as a line. */
export function solid(path: string, width = PEN_WIDTH): string {
  return path + contour(path, width);
}

function reversed({ from, to, arc }: Segment): Segment {
  return { from: to, to: from, arc: arc && { ...arc, isClockwise: !arc.isClockwise } };
}

function leftEdge(loop: readonly Segment[], distance: number): Segment[] {
  const beside = (point: Point, left: Point) => ({ x: point.x + left.x * distance, y: point.y + left.y * distance });
  return loop.flatMap((segment, index) => {
    const { from, to, arc } = segment;
    const arriving = leftAt(segment, 'to');
    const leaving = leftAt(loop[(index + 1) % loop.length] ?? segment, 'from');
    const radius = arc ? arc.radius + (arc.isClockwise ? distance : -distance) : 0;
    const edge: Segment = {
      from: beside(from, leftAt(segment, 'from')),
      to: beside(to, arriving),
      arc: arc && radius > 0.02 ? { ...arc, radius } : undefined,
    };
    if (Math.hypot(arriving.x - leaving.x, arriving.y - leaving.y) < 0.02) return [edge];

    const isOuterCorner = arriving.x * leaving.y - arriving.y * leaving.x > -1e-6;
    const corner = isOuterCorner ? { radius: distance, isLarge: false, isClockwise: true } : undefined;
    return [edge, { from: edge.to, to: beside(to, leaving), arc: corner }];
  });
}

/** The unit vector that points to the left of the pen at one end of a segment. */
function leftAt({ from, to, arc }: Segment, end: 'from' | 'to'): Point {
  const chord = Math.hypot(to.x - from.x, to.y - from.y);
  let heading = Math.atan2(to.y - from.y, to.x - from.x);
  if (arc) {
    const smallHalf = Math.asin(Math.min(1, chord / 2 / arc.radius));
    const halfTurn = (arc.isLarge ? Math.PI - smallHalf : smallHalf) * (arc.isClockwise ? 1 : -1);
    heading += end === 'from' ? -halfTurn : halfTurn;
  }
  return { x: Math.sin(heading), y: -Math.cos(heading) };
}
