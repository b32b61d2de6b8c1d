import Handlebars from 'handlebars/runtime';
import type { IconContext, IconTemplate } from './iconTypes';

export interface IconForm {
  /** Width and height of the view box; one number for a square. */
  box: number | readonly [number, number];
  /** The printed size, where it is not that of the view box. */
  size?: number | string | readonly [number, number];
  /** The icon's own classes, printed after the caller's. */
  classes?: string;
  /** Whether `options.size` may replace the printed size. */
  isSizable?: boolean;
}

/** Makes a value of a caller's safe inside an attribute or as text. */
export function escaped(value: unknown): string {
  return Handlebars.escapeExpression(value as string);
}

/** An icon of one fixed form. Shapes that depend on the context must pass its values through `escaped`. */
export function icon(form: IconForm, shapes: string | ((context: IconContext) => string)): IconTemplate {
  const [boxWidth, boxHeight] = pair(form.box);
  const [width, height] = pair(form.size ?? form.box);
  const ownClasses = form.classes ? ` ${form.classes}` : '';
  return (context = {}) => {
    const asked = form.isSizable ? context.options?.size : undefined;
    const size = `width="${escaped(asked?.width || width)}" height="${escaped(asked?.height || height)}"`;
    const body = typeof shapes === 'string' ? shapes : shapes(context);
    return `<svg class="${escaped(context.class)}${ownClasses}" ${size} viewBox="0 0 ${boxWidth} ${boxHeight}" fill="none" xmlns="http://www.w3.org/2000/svg">${body}</svg>`;
  };
}

function pair<T extends number | string>(value: T | readonly [T, T]): readonly [T, T] {
  return typeof value === 'object' ? value : [value, value];
}
