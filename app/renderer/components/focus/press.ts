import { messageFields } from './messageField';
import { noteSurroundings } from './surroundings';

interface Press {
  /** From what was hit outwards: the answer may have redrawn that. */
  path: EventTarget[];
  /** Who had the keyboard when it began. */
  holder: Element | null;
  /** The press may open another chat, or let the user write in this one. */
  messageFields: HTMLElement[];
}

let press: Press | undefined;

/** Who is to have the keyboard again when what opens now has closed. */
export function keyboardHolder(): Element | null {
  const holder = press ? press.holder : document.activeElement;
  noteSurroundings(holder);
  return holder;
}

export function holdPress(path: EventTarget[]): void {
  press = { path, holder: document.activeElement, messageFields: messageFields() };
}

export const messageFieldsBeforePress = () => press?.messageFields ?? [];

export function endPress(): Press | undefined {
  const ended = press;
  press = undefined;
  return ended;
}

let pressed: EventTarget | undefined;

/** The keyboard has stayed with the whole dialog, but Tab goes on from what was pressed there. */
export function beginTabAt({ path }: Press): void {
  pressed = path[0];
}

export const pressedIn = (dialog: Element) =>
  pressed instanceof Element && pressed !== dialog && dialog.contains(pressed) ? pressed : undefined;
