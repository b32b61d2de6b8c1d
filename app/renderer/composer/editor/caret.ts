import { takeFocus } from '../../components/focus';

/** Places in the field, counted in characters of its text. They outlast a rewriting of the markup. */
interface Stretch {
  start: number;
  end: number;
}

interface Word extends Stretch {
  node: Text;
  text: string;
}

/** A copy of the selection, if all of it lies in the field. */
export function selectionIn(field: HTMLElement): Range | undefined {
  const selection = getSelection();
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;
  return range && field.contains(range.commonAncestorContainer) ? range.cloneRange() : undefined;
}

/** The engine moves the keyboard along with a selection, so it stays away while the keyboard must. */
export function select(range: Range): void {
  const { startContainer, startOffset, endContainer, endOffset } = range;
  const element = startContainer instanceof HTMLElement ? startContainer : startContainer.parentElement;
  const field = element?.closest<HTMLElement>('[contenteditable="true"]');
  if (field === document.activeElement || takeFocus(field))
    getSelection()?.setBaseAndExtent(startContainer, startOffset, endContainer, endOffset);
}

export function textNodesOf(root: Node): Text[] {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes;
}

export function stretchOf(field: HTMLElement, range: Range): Stretch {
  const before = new Range();
  before.setStart(field, 0);
  before.setEnd(range.startContainer, range.startOffset);
  const start = before.toString().length;
  return { start, end: start + range.toString().length };
}

function pointAt(field: HTMLElement, position: number): [Node, number] {
  let rest = position;
  for (const node of textNodesOf(field)) {
    if (rest > node.length) {
      rest -= node.length;
      continue;
    }
    // No caret can stand inside a mention or a link.
    const atom = node.parentElement?.closest('[contenteditable="false"]');
    if (!atom?.parentNode || atom === field) return [node, rest];
    return [atom.parentNode, [...atom.parentNode.childNodes].indexOf(atom) + Number(rest > 0)];
  }
  return [field, field.childNodes.length];
}

export function rangeOf(field: HTMLElement, { start, end }: Stretch): Range {
  const range = new Range();
  range.setStart(...pointAt(field, start));
  range.setEnd(...pointAt(field, end));
  return range;
}

/** A line break at the very end only makes the empty last line show, so the caret stays before it. */
export function endOfField(field: HTMLElement): Range {
  const end = (field.textContent ?? '').replace(/\n$/, '').length;
  return rangeOf(field, { start: end, end });
}

/** As the engine does it with a key: a link takes in nothing that is written behind it. */
function leaveLinkBefore(caret: Range): void {
  const { startContainer: node } = caret;
  const link = (node instanceof Element ? node : node.parentElement)?.closest('a');
  if (!link) return;
  const rest = caret.cloneRange();
  rest.setEnd(link, link.childNodes.length);
  if (!rest.toString()) caret.setStartAfter(link);
}

/** The caret ends behind the node. */
export function replaceRange(range: Range, node: Node): void {
  range.deleteContents();
  leaveLinkBefore(range);
  range.insertNode(node);
  if (node instanceof Text) range.setEnd(node, node.length);
  range.collapse(false);
  select(range);
}

export function wordAtCaret(field: HTMLElement): Word | undefined {
  const range = selectionIn(field);
  if (!range) return undefined;
  const { startContainer, startOffset } = range;
  const node = startContainer instanceof Text ? startContainer : startContainer.childNodes[startOffset - 1];
  if (!(node instanceof Text) || !node.parentElement?.isContentEditable) return undefined;

  const { data } = node;
  let start = node === startContainer ? startOffset : data.length;
  let end = start;
  while (/\S/.test(data.charAt(start - 1))) start--;
  while (/\S/.test(data.charAt(end))) end++;
  return { node, start, end, text: data.slice(start, end) };
}

/** The engine follows the caret only for its own edits. */
export function scrollToCaret(field: HTMLElement): void {
  const range = selectionIn(field);
  if (!range) return;
  if (stretchOf(field, range).end >= (field.textContent ?? '').length - 1) {
    field.scrollTop = field.scrollHeight;
  } else {
    const { bottom, height } = range.getBoundingClientRect();
    field.scrollTop += Math.max(0, bottom + height - field.getBoundingClientRect().bottom);
  }
}
