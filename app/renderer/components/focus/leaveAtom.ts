function atomAround(node: Node, field: HTMLElement): Element | undefined {
  const atom = (node instanceof Element ? node : node.parentElement)?.closest('[contenteditable="false"]');
  return atom && atom !== field && field.contains(atom) ? atom : undefined;
}

/**
 * The pointer can begin or end a selection inside a mention or a link, where no key writes and a paste would spoil the
 * name. So a caret goes beside it, and a selection takes all of it or nothing.
 */
export function leaveAtom(field: HTMLElement): void {
  const selection = getSelection();
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;
  if (!range || !field.contains(range.commonAncestorContainer)) return;
  const { startOffset, collapsed } = range;
  const [first, last] = [atomAround(range.startContainer, field), atomAround(range.endContainer, field)];
  if (first && first === last) {
    if (!collapsed) range.selectNode(first);
    else if (startOffset) range.setStartAfter(first);
    else range.setEndBefore(first);
    return;
  }
  if (first) range.setStartAfter(first);
  if (last) range.setEndBefore(last);
}
