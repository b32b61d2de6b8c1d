/*
 * Builds path data for circles, boxes and polygons from moves, straight lines and circular arcs
 * alone, so that readPath accepts the result and it can go on to placed or contour. A box is a
 * polygon of four corners; each corner becomes an arc through bend, straight lines join the arcs,
 * and writePath turns them into text. Circles and boxes of positive size run clockwise, as solid
 * requires, while a polygon follows the order of the corners it is given.
 */
import { type Point, type Segment, writePath } from './outline';
import { CORNER_RADIUS } from './pen';

export function circle(x: number, y: number, radius: number): string {
  // Two half circles, because an arc that ends where it starts is not drawn at all. For 12, 12 and
  // 3 the pen moves to 9 12, passes over the top to 15 12 and returns underneath. The second move
  // leaves an empty outline behind, which writePath drops.
  const half = `a${radius} ${radius} 0 0 1`;
  return `M${x} ${y}m${-radius} 0${half} ${radius * 2} 0${half} ${-radius * 2} 0z`;
}

export function box(x: number, y: number, width: number, height: number, radius = CORNER_RADIUS): string {
  // The corners go clockwise from the upper left; another order could reverse the winding.
  return polygon(radius, [x, y], [x + width, y], [x + width, y + height], [x, y + height]);
}

/** A polygon with round corners. A corner between short sides gets a smaller radius. */
export function polygon(radius: number, ...corners: (readonly [number, number])[]): string {
  const points = corners.map(([x, y]) => ({ x, y }));
  // Neighbours wrap round at both ends: index -1 gives the last corner, and the remainder leads
  // from the last back to the first.
  const bends = points.map((point, index) =>
    bend(points.at(index - 1) ?? point, point, points[(index + 1) % points.length] ?? point, radius),
  );
  // The last bend gets no line after it, since closing the path draws the side back to the first
  // bend.
  const segments = bends.flatMap((current, index) => {
    const next = bends[index + 1];
    return next ? [current, { from: current.to, to: next.from }] : [current];
  });
  return writePath([{ segments, isClosed: true }]);
}

function bend(before: Point, corner: Point, after: Point, radius: number): Segment {
  const back = { x: before.x - corner.x, y: before.y - corner.y };
  const ahead = { x: after.x - corner.x, y: after.y - corner.y };
  const backLength = Math.hypot(back.x, back.y);
  const aheadLength = Math.hypot(ahead.x, ahead.y);
  // The tangent of half the corner's angle, which is 1 at a right angle. Neighbouring corners must
  // not coincide, or a length of zero makes the result NaN.
  const slope = Math.tan(Math.acos((back.x * ahead.x + back.y * ahead.y) / backLength / aheadLength) / 2);
  // Half a side at most, so that the bends at its two ends cannot overlap. With radius 2, a square
  // of 18 has a reach of 2, but one of 3 only 1.5.
  const reach = Math.min(radius / slope, backLength / 2, aheadLength / 2);
  const along = (side: Point, length: number) => ({
    x: corner.x + (side.x * reach) / length,
    y: corner.y + (side.y * reach) / length,
  });
  // The radius is worked out again from the reach, so a shortened bend still touches both sides
  // smoothly. For the upper left corner of a box at 3 3 with radius 2, the arc runs from 3 5 to 5
  // 3, clockwise because the cross product is negative.
  return {
    from: along(back, backLength),
    to: along(ahead, aheadLength),
    arc: { radius: reach * slope, isLarge: false, isClockwise: back.x * ahead.y - back.y * ahead.x < 0 },
  };
}
