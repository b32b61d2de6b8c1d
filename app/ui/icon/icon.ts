import { type Attributes, escaped, writeAttributes } from './drawing';
import type { IconContext, IconTemplate } from './iconTypes';

export interface IconForm {
  /** Width and height of the view box; one number for a square. */
  box: number | readonly [number, number];
  /** Where the view box begins, if not at 0. */
  left?: number;
  /** The printed size, where it is not that of the view box. Null leaves the size to the place around the icon. */
  size?: number | string | readonly [number, number] | null;
  /** The icon's own classes, printed after the caller's. */
  classes?: string;
  /** The few icons whose root has the caller's classes last, or no class at all. */
  callerClass?: 'last' | 'dropped';
  /** Whether `options.size` may replace the printed size. */
  isSizable?: boolean;
  /** The colour that `options.color` may replace. */
  color?: string;
  /** Further attributes of the root. */
  root?: (context: IconContext) => Attributes;
}

/** For roots that views find by their `data-name`. */
export const printName = ({ name }: IconContext): Attributes => ({ 'data-name': name ?? '' });

/** An icon whose shapes are worked out when it is first asked for: no icon costs anything at the start. */
export function icon(form: IconForm, draw: (color: string) => string): IconTemplate {
  let usualShapes: string | undefined;
  return variableIcon(form, ({ options }) => {
    if (form.color && isSet(options?.color)) return draw(String(options?.color));
    usualShapes ??= draw(form.color ?? '');
    return usualShapes;
  });
}

/** An icon whose shapes depend on parameters of its own. */
export function variableIcon(form: IconForm, draw: (context: IconContext) => string): IconTemplate {
  const [boxWidth, boxHeight] = pair(form.box);
  const canvas = ` viewBox="${form.left ?? 0} 0 ${boxWidth} ${boxHeight}" fill="none" xmlns="http://www.w3.org/2000/svg"`;
  return (context = {}) => {
    const more = form.root ? writeAttributes(form.root(context)) : '';
    return `<svg${writeClass(form, context)}${writeSize(form, context)}${canvas}${more}>${draw(context)}</svg>`;
  };
}

/** Picks a picture by `modification`, or by another parameter. A value without a picture gives the usual one. */
export function variants(
  usual: IconTemplate,
  others: Readonly<Record<string, IconTemplate>>,
  parameter = 'modification',
): IconTemplate {
  const pictures = new Map(Object.entries(others));
  return (context = {}) => (pictures.get(String(context[parameter])) ?? usual)(context);
}

export function byFlag(flag: string, whenSet: IconTemplate, otherwise: IconTemplate): IconTemplate {
  return (context = {}) => (isSet(context[flag]) ? whenSet : otherwise)(context);
}

/** As a template's `if` sees it. */
function isSet(value: unknown): boolean {
  return Array.isArray(value) ? value.length > 0 : Boolean(value);
}

function writeClass({ classes, callerClass }: IconForm, context: IconContext): string {
  if (callerClass === 'dropped') return '';
  const asked = escaped(context.class);
  if (!classes) return ` class="${asked}"`;
  return callerClass === 'last' ? ` class="${classes} ${asked}"` : ` class="${asked} ${classes}"`;
}

function writeSize(form: IconForm, context: IconContext): string {
  if (form.size === null) return '';
  const [width, height] = pair(form.size ?? form.box);
  const asked = form.isSizable ? context.options?.size : undefined;
  const side = (value: unknown, usual: number | string) => (isSet(value) ? escaped(value) : usual);
  return ` width="${side(asked?.width, width)}" height="${side(asked?.height, height)}"`;
}

function pair<T extends number | string>(value: T | readonly [T, T]): readonly [T, T] {
  return typeof value === 'object' ? value : [value, value];
}
