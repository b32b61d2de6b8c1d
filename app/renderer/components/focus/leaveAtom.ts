/**
 * The pointer can begin a selection inside a mention or a link, where no key writes and a paste would spoil the name. So
 * a caret goes beside it, and a selection takes all of it or nothing.
 */
export function leaveAtom(field: HTMLElement): void {
  const selection = getSelection();
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;
  if (!range || !field.contains(range.commonAncestorContainer)) return;
  const { startContainer: start, startOffset, collapsed } = range;
  const atom = (start instanceof Element ? start : start.parentElement)?.closest('[contenteditable="false"]');
  if (!atom || atom === field || !field.contains(atom)) return;
  if (!collapsed && atom.contains(range.endContainer)) range.selectNode(atom);
  else if (!collapsed || startOffset) range.setStartAfter(atom);
  else range.setEndBefore(atom);
}
