import { leaveTurns, needsTurn, pixelsOf, takeTurns } from './takeTurns';
import { isQuick, tryDecoding } from './tryDecoding';

const MOST_PIXELS = 64_000_000;
/** Those of a preview or an avatar. */
const FEW_PIXELS = 256 * 256;
/** The engine cannot read it, and tells so as of any lost picture. */
const NO_PICTURE = 'data:,';

/** A few bytes can hold so many pixels that painting them stops the page. How many is known before any is decoded. */
export function isVast(picture: HTMLImageElement): boolean {
  return pixelsOf(picture) > MOST_PIXELS;
}

/** For a loaded picture that is shown by other means than an image in the document. */
export async function mayBePainted(picture: HTMLImageElement): Promise<boolean> {
  if (isVast(picture) || pixelsOf(picture) <= FEW_PIXELS) return !isVast(picture);
  await tryDecoding(picture).catch(() => {});
  return Boolean(isQuick(picture));
}

function setHidden({ style }: HTMLImageElement, isHidden: boolean): void {
  if (isHidden !== (style.visibility === 'hidden')) style.visibility = isHidden ? 'hidden' : '';
}

function lose(picture: HTMLImageElement): void {
  leaveTurns(picture);
  // It keeps its size until it has failed.
  setHidden(picture, true);
  if (picture.src !== NO_PICTURE) picture.src = NO_PICTURE;
}

function judge(picture: HTMLImageElement): void {
  const pixels = pixelsOf(picture);
  const mayBeDrawn = pixels <= FEW_PIXELS || (!isVast(picture) && isQuick(picture));
  // Also for a small one: a photo can claim to be so, and only then no frame waits for it.
  picture.decoding = 'async';
  if (mayBeDrawn === false) lose(picture);
  else if (mayBeDrawn && needsTurn(picture)) takeTurns(picture);
  else {
    leaveTurns(picture);
    setHidden(picture, !mayBeDrawn);
    if (!mayBeDrawn) tryOut(picture);
  }
}

function tryOut(picture: HTMLImageElement): void {
  const { src } = picture;
  tryDecoding(picture).then(
    () => meet(picture),
    // Until somebody asks for it again.
    () => picture.src === src && lose(picture),
  );
}

/** One that is drawn anew is known, and never out of sight. */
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
 * Keeps every picture out of sight until it is known that no frame waits for it, and turns the others into lost ones.
 * Whoever shows a picture need not know of it. Answers the way to stop.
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
