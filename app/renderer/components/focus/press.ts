interface Press {
  target: Element;
  /** Who had the keyboard when it began. */
  holder: Element | null;
}

let press: Press | undefined;

export const keyboardHolder = () => (press ? press.holder : document.activeElement);

export function holdPress(target: Element): void {
  press = { target, holder: document.activeElement };
}

export function endPress(): Press | undefined {
  const ended = press;
  press = undefined;
  return ended;
}
