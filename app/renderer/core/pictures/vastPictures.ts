const MOST_PIXELS = 64_000_000;
/** The engine cannot read it, and tells so as of any lost picture. */
const NO_PICTURE = 'data:,';

/** A few bytes can hold so many pixels that painting them stops the page. How many is known before any is decoded. */
export function isVast({ naturalWidth, naturalHeight }: HTMLImageElement): boolean {
  return naturalWidth * naturalHeight > MOST_PIXELS;
}

function setHidden({ style }: HTMLImageElement, isHidden: boolean): void {
  if (isHidden !== (style.visibility === 'hidden')) style.visibility = isHidden ? 'hidden' : '';
}

function judge(picture: HTMLImageElement): void {
  setHidden(picture, isVast(picture));
  // It keeps its size until it has failed.
  if (isVast(picture) && picture.src !== NO_PICTURE) picture.src = NO_PICTURE;
}

/** One that is drawn anew has its size at once, and is never out of sight. */
function meet(picture: HTMLImageElement): void {
  if (picture.complete) judge(picture);
  else setHidden(picture, true);
}

/** The picture before stays in sight until this one is whole, of which the page hears only after a frame may have shown it. */
function meetNext(picture: HTMLImageElement): void {
  if (picture.complete || picture.loading === 'lazy') meet(picture);
  else if (!picture.style.visibility) requestAnimationFrame(() => meetNext(picture));
}

function follow(changes: MutationRecord[]): void {
  for (const { target, addedNodes } of changes) {
    if (target instanceof HTMLImageElement) meetNext(target);
    for (const node of addedNodes) {
      if (node instanceof HTMLImageElement) meet(node);
      else if (node instanceof Element) node.querySelectorAll('img').forEach(meet);
    }
  }
}

function handleEnd(event: Event): void {
  const { target } = event;
  if (!(target instanceof HTMLImageElement)) return;
  if (isVast(target)) event.stopImmediatePropagation();
  judge(target);
}

/**
 * Keeps every picture out of sight until its size is known, and turns vast ones into lost ones. Whoever shows a picture
 * need not know of it. Answers the way to stop.
 */
export function loseVastPictures(): () => void {
  const observer = new MutationObserver(follow);
  observer.observe(document, { childList: true, subtree: true, attributeFilter: ['src'] });
  for (const name of ['load', 'error']) document.addEventListener(name, handleEnd, true);
  return () => {
    observer.disconnect();
    for (const name of ['load', 'error']) document.removeEventListener(name, handleEnd, true);
  };
}
