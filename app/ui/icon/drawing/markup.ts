import Handlebars from 'handlebars/runtime';
import { contour } from './contour';
import { PEN_WIDTH, pen } from './pen';
import { type Placement, placed } from './placed';

export type Attributes = Readonly<Record<string, unknown>>;

export const EVEN_ODD = { 'fill-rule': 'evenodd' };
export const STRIKE = 'm4 4 16 16';
const ALL_BUT_THE_GAP = 'M-4-4 28 28H-4zM-.8-4H28v28.8z';

export function escaped(value: unknown): string {
  return Handlebars.escapeExpression(value as string);
}

/** Every value is escaped here, so no icon can forget it. An attribute that is undefined is left out. */
export function writeAttributes(attributes: Attributes): string {
  let text = '';
  for (const [name, value] of Object.entries(attributes)) {
    if (value !== undefined) text += ` ${name}="${escaped(value)}"`;
  }
  return text;
}

export function element(name: string, attributes: Attributes, ...children: string[]): string {
  return `<${name}${writeAttributes(attributes)}${children.length > 0 ? `>${children.join('')}</${name}>` : '/>'}`;
}

export function group(attributes: Attributes, ...children: string[]): string {
  return element('g', attributes, ...children);
}

export function shape(d: string, fill?: string, attributes?: Attributes): string {
  return element('path', { d, fill, ...attributes });
}

export function line(d: string, color?: string, width = PEN_WIDTH, attributes?: Attributes): string {
  return element('path', { d, ...pen(color, width), ...attributes });
}

/** A filled shape with a line of its own colour around it. */
export function edged(d: string, color: string, width = 1): string {
  return shape(d, color, pen(color, width));
}

/** A circle in the middle of a square view box. */
export function disc(box: number, radius: number, fill?: string, attributes?: Attributes): string {
  return element('circle', { cx: box / 2, cy: box / 2, r: radius, fill, ...attributes });
}

/** A square behind the picture, for the styles to colour. */
export function plate(box: number, radius: number, fill?: string, attributes?: Attributes): string {
  return element('rect', { width: box, height: box, rx: radius, fill, ...attributes });
}

/** Leaves a real gap beside the strike, so that the picture reads on any background. */
export function gapped(shapes: string, placement: Placement = {}): string {
  return group({ 'clip-path': `path('${placed(ALL_BUT_THE_GAP, placement)}') view-box` }, shapes);
}

/** Struck through from the upper left to the lower right; mirrored, from the upper right to the lower left. */
export function struck(shapes: string, color?: string, placement: Placement = {}, width = PEN_WIDTH): string {
  return gapped(shapes, placement) + shape(contour(placed(STRIKE, placement), width), color);
}

export function gradient(id: string, geometry: Attributes, start: string, end: string): string {
  const stops = [start, end].map((color, offset) => element('stop', { offset, 'stop-color': color }));
  return element('defs', {}, element('linearGradient', { id, ...geometry }, ...stops));
}
