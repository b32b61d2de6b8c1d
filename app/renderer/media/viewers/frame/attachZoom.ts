import Panzoom from '@panzoom/panzoom';
import { isTall } from './isTall';

const MIN_SCALE = 1;
const MAX_SCALE = 5;
const STEP = 0.3;
/** How many views each key scrolls a tall picture by. No picture has a million. */
const SCROLL_KEYS = new Map(
  Object.entries({ ArrowUp: -0.1, ArrowDown: 0.1, PageUp: -0.9, PageDown: 0.9, Home: -1e6, End: 1e6 }),
);

export interface Zoom {
  zoomIn(): void;
  zoomOut(): void;
  destroy(): void;
}

/**
 * For a loaded picture in its frame: the wheel zooms the frame within its parent, and the pointer drags it. With
 * `isContained` no picture can be moved off its frame. It carries "data-zoomed" while it is enlarged.
 * A tall picture is as wide as it can be and scrolls instead, also by keys; the wheel zooms it with the control key.
 */
export function attachZoom(picture: HTMLImageElement, { isContained }: { isContained: boolean }): Zoom {
  const frame = picture.parentElement as HTMLElement;
  return isTall(naturalSize(picture)) ? zoomByWidth(picture, frame) : zoomByScale(picture, frame, isContained);
}

/** Before the picture is shown. */
export function markTall(picture: HTMLImageElement): void {
  picture.parentElement?.toggleAttribute('data-tall', isTall(naturalSize(picture)));
}

function naturalSize({ naturalWidth: width, naturalHeight: height }: HTMLImageElement) {
  return { width, height };
}

/** An enlarged picture can be moved until its edge has come to that of the view, and one that fits in not at all. */
function holdWithin(view: number, picture: number, scale: number, place: number): number {
  const limit = Math.max(0, picture * scale - view) / 2 / scale;
  return Math.min(Math.max(place, -limit), limit);
}

function zoomByScale(picture: HTMLImageElement, frame: HTMLElement, isContained: boolean): Zoom {
  const drawContained = () => {
    const [scale, { x, y }] = [panzoom.getScale(), panzoom.getPan()];
    const left = holdWithin(frame.offsetWidth, picture.offsetWidth, scale, x);
    const top = holdWithin(frame.offsetHeight, picture.offsetHeight, scale, y);
    frame.style.transform = `scale(${scale}) translate(${left}px, ${top}px)`;
    // The next turn of the wheel begins there. Undefined, because either value would end a zoom that is still gliding.
    panzoom.pan(left, top, { silent: true, animate: undefined });
  };
  // The library's own way to contain knows only the frame, and a picture that does not fill it could be lost from sight.
  const panzoom = Panzoom(frame, {
    minScale: MIN_SCALE,
    maxScale: MAX_SCALE,
    step: STEP,
    cursor: '',
    ...(isContained && { setTransform: drawContained }),
  });
  // What was in sight of a large window may lie far outside a smaller one.
  const resizes = new ResizeObserver(drawContained);
  if (isContained) resizes.observe(frame);
  const listeners = new AbortController();
  const { signal } = listeners;
  const markZoom = () => frame.toggleAttribute('data-zoomed', panzoom.getScale() > MIN_SCALE + 0.001);
  frame.addEventListener('panzoomchange', markZoom, { signal });
  frame.parentElement?.addEventListener('wheel', (event) => panzoom.zoomWithWheel(event), { signal, passive: false });

  return {
    zoomIn: () => void panzoom.zoomIn(),
    zoomOut: () => void panzoom.zoomOut(),
    destroy() {
      listeners.abort();
      resizes.disconnect();
      panzoom.destroy();
    },
  };
}

function zoomByWidth(picture: HTMLImageElement, frame: HTMLElement): Zoom {
  const openedWidth = picture.offsetWidth;
  let scale = MIN_SCALE;
  const zoomBy = (step: number) => {
    const middle = {
      x: (frame.scrollLeft + frame.clientWidth / 2) / frame.scrollWidth,
      y: (frame.scrollTop + frame.clientHeight / 2) / frame.scrollHeight,
    };
    scale = Math.min(Math.max(scale * Math.exp(step), MIN_SCALE), MAX_SCALE);
    const [width, maxWidth] = scale > MIN_SCALE ? [`${openedWidth * scale}px`, 'none'] : ['', ''];
    Object.assign(picture.style, { width, maxWidth });
    frame.scrollTo({
      left: middle.x * frame.scrollWidth - frame.clientWidth / 2,
      top: middle.y * frame.scrollHeight - frame.clientHeight / 2,
    });
  };
  const zoomWithWheel = (event: WheelEvent) => {
    if (!event.ctrlKey) return;
    event.preventDefault();
    zoomBy(event.deltaY < 0 ? STEP / 3 : -STEP / 3);
  };
  const scrollByKey = (event: KeyboardEvent) => {
    const views = SCROLL_KEYS.get(event.key);
    if (views === undefined) return;
    event.preventDefault();
    frame.scrollTop += views * frame.clientHeight;
  };
  const listeners = new AbortController();
  const { signal } = listeners;
  frame.addEventListener('wheel', zoomWithWheel, { signal, passive: false });
  // The focus may lie on any control of the viewer.
  frame.closest<HTMLElement>('[role="dialog"]')?.addEventListener('keydown', scrollByKey, { signal });
  return {
    zoomIn: () => zoomBy(STEP),
    zoomOut: () => zoomBy(-STEP),
    destroy: () => listeners.abort(),
  };
}
