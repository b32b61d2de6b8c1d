type Place = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** A clip path for a layer over the whole window: all but that place. What lies beneath shows there, and takes the clicks. */
export function holeOver({ left, top, width, height }: Place, radius = 0): string {
  const [across, down] = [width - 2 * radius, height - 2 * radius];
  const arc = (x: number, y: number) => (radius ? `a${radius} ${radius} 0 0 1 ${x} ${y}` : '');
  const edges = [
    `M${left + radius} ${top}h${across}${arc(radius, radius)}`,
    `v${down}${arc(-radius, radius)}`,
    `h${-across}${arc(-radius, -radius)}`,
    `v${-down}${arc(radius, -radius)}Z`,
  ];
  return `path(evenodd, "M0 0H99999V99999H0Z ${edges.join('')}")`;
}
