interface Drawing {
  markup: string;
  /** Only of an element that has changed before. */
  tree?: Node;
}

const drawings = new WeakMap<Element, Drawing>();

function parse(markup: string): Node {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return template.content;
}

const copyOf = (node: Node) => document.importNode(node, true);
const nameOf = (node: Node) => node.nodeName + (node instanceof Element ? node.classList[0] : '');

function amend(shown: Node, before: Node, after: Node): void {
  if (before.isEqualNode(after)) return;
  if (!(shown instanceof Element && before instanceof Element && after instanceof Element)) {
    shown.nodeValue = after.nodeValue;
    return;
  }
  if (shown instanceof HTMLInputElement) {
    // Once the user has pressed it, its attributes no longer decide what it shows.
    shown.replaceWith(copyOf(after));
    return;
  }
  for (const name of new Set([...before.getAttributeNames(), ...after.getAttributeNames()])) {
    const value = after.getAttribute(name);
    if (value === before.getAttribute(name)) continue;
    if (value === null) shown.removeAttribute(name);
    else shown.setAttribute(name, value);
  }
  amendChildren(shown, before, after);
}

/** What begins and what ends alike is amended; only what lies between comes and goes. */
function amendChildren(parent: Element, before: Node, after: Node): void {
  const [shown, old, fresh] = [[...parent.childNodes], [...before.childNodes], [...after.childNodes]];
  if (old.some(({ nodeName }, index) => shown[index]?.nodeName !== nodeName)) {
    // Somebody else has taken away a part of it, such as a picture that did not load.
    parent.replaceChildren(...fresh.map(copyOf));
    return;
  }
  const isAlike = (one?: Node, other?: Node) => one && other && nameOf(one) === nameOf(other);
  const most = Math.min(old.length, fresh.length);
  let [start, end] = [0, 0];
  while (start < most && isAlike(old[start], fresh[start])) start++;
  while (end < most - start && isAlike(old.at(-1 - end), fresh.at(-1 - end))) end++;

  // First what comes: the page must not get shorter on the way, or it would scroll.
  for (const node of fresh.slice(start, fresh.length - end)) parent.insertBefore(copyOf(node), shown[start] ?? null);
  old.forEach((node, index) => {
    const part = shown[index] as ChildNode;
    const heir = fresh[index < start ? index : index + fresh.length - old.length];
    if (heir && (index < start || index >= old.length - end)) amend(part, node, heir);
    else part.remove();
  });
}

/**
 * Touches only what differs from the markup that the element was last given: a picture is not asked for again, marked text
 * stays marked, and a click in progress survives. So does what others have put behind or into its empty parts.
 */
export function fill(element: Element | null, markup: string): void {
  if (!element) return;
  const before = drawings.get(element);
  if (before?.markup === markup) return;
  const tree = before && parse(markup);
  drawings.set(element, { markup, tree });
  if (tree) amendChildren(element, before.tree ?? parse(before.markup), tree);
  else element.innerHTML = markup;
}
