import { AVATAR_COLORS } from '../consts';

let rootStyle: CSSStyleDeclaration | undefined;
const valuesByTheme = new Map<string, string>();

/** A theme variable's value now. The page is asked once for each theme: an answer has it bring all its styles up to date. */
export function getCssPropertyValue(variable: string): string {
  const root = document.documentElement;
  const key = `${root.dataset.theme} ${variable}`;
  rootStyle ??= getComputedStyle(root);
  const value = valuesByTheme.get(key) ?? rootStyle.getPropertyValue(variable);
  if (value) valuesByTheme.set(key, value);
  return value;
}

export function getAvatarColors(): string[] {
  return Object.values(AVATAR_COLORS).map(getCssPropertyValue);
}

export function hashCode(text: string): number {
  let hash = 0;
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  return hash;
}

/** Every theme has the same ones. Reading them anew for each avatar of a list would lay out its styles each time. */
const userColors = new Map<string, string>();

export function getUserColor(name: string | null | undefined, withHashSign = true): string {
  const variables = Object.values(AVATAR_COLORS);
  const variable = variables[Math.abs(hashCode(name ?? '') % variables.length)] ?? AVATAR_COLORS.COLOR_1;
  const color = userColors.get(variable) ?? getCssPropertyValue(variable).trim().replaceAll("'", '');
  if (color) userColors.set(variable, color);
  return withHashSign ? color : color.replace('#', '');
}

/** Its Russian letters are escapes: the build leaves expressions as they are, and one letter widens the whole script. */
export function getLetters(name: string | null | undefined): string {
  const words = (name ?? '')
    .toLowerCase()
    .replace(/[^a-z\u0430-\u044f0-9 ]/g, '')
    .split(' ');
  return words
    .map((word) => word.charAt(0))
    .join('')
    .toUpperCase();
}

/** The server writes a colour as "0x" and six digits. */
export function parseUserColor(serverColor: string | null | undefined): string | null {
  return serverColor && /^0x\w{6}$/.test(serverColor) ? `#${serverColor.slice(2)}` : null;
}
