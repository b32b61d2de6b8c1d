export function part<Tag extends 'div' | 'button'>(tag: Tag, className: string, ...children: (Node | string)[]) {
  const element = document.createElement(tag);
  element.className = className;
  element.append(...children);
  return element;
}
