const NOT_IN_DRAG_IMAGE = '.dialog-keyboard, .dialog-scroll-down-button, .js-scroll-down-btn';

function hasCornerIn(own: DOMRect, other: DOMRect): boolean {
  const isAcross = [own.left, own.right].some((x) => x >= other.left && x <= other.right);
  return isAcross && [own.top, own.bottom].some((y) => y >= other.top && y <= other.bottom);
}

export function isElementsIntersect(first?: Element | null, second?: Element | null): boolean {
  if (!first || !second) return false;
  const [one, other] = [first.getBoundingClientRect(), second.getBoundingClientRect()];
  return hasCornerIn(one, other) || hasCornerIn(other, one);
}

/** Gives a drag that begins in the messenger its picture, and what a drop needs to fetch the file. */
export function describeDrag(dragged: HTMLElement, transfer: DataTransfer): void {
  const picture = dragged.querySelector<HTMLImageElement>('img.media-photos__img') ?? dragged.querySelector('img');
  if (picture) transfer.setDragImage(picture, picture.width / 2, picture.height / 2);
  else hideWhatCovers(dragged);

  if (dragged.dataset.dragDrop) transfer.setData('fileInfo', dragged.dataset.dragDrop);
  transfer.setData('name', dragged.title);
}

/** The engine photographs the dragged element in this turn, with all that lies over it. */
function hideWhatCovers(dragged: HTMLElement): void {
  for (const element of document.querySelectorAll<HTMLElement>(NOT_IN_DRAG_IMAGE)) {
    if (element.contains(dragged) || !isElementsIntersect(element, dragged)) continue;
    // Not `display`: the history would take the room, and the drag would end as the row moves away.
    element.style.visibility = 'hidden';
    setTimeout(() => element.style.removeProperty('visibility'));
  }
}
