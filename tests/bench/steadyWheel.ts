import type { JSHandle, Page } from 'playwright';
import { sourceOf } from '../../app/runtime/chromium/pages/sourceOf';
import type { Figure } from '../../app/shared/Figure';

const FRAME_MS = 1000 / 60;
/** A brisk hand: some thirty notches a second. */
const SPEED_PX_PER_S = 3600;
const STROKE_PX = 3600;
const PATIENT_STROKES = 10;
/** The engine places a row on whole pixels of the screen. */
const ROUNDING_PX = 1;

export interface Wheeling {
  /** The scrolling element, and what its rows are. */
  list: string;
  rows: string;
  direction: 'up' | 'down';
  /** It ends when this many rows have been in sight. */
  rowCount: number;
}

export interface Wheeled {
  /** Of each frame, from the engine's tick until it was painted. */
  frameMs: number[];
  /** Of each frame, how far the row being read moved beyond what the wheel asked. */
  ownMovesPx: number[];
}

/** Turns the wheel over a list without a rest, as the engine's own input, and watches every frame. */
export async function turnSteadily(page: Page, wheeling: Wheeling): Promise<Wheeled> {
  // It may still be sliding in.
  await page.locator(wheeling.list).hover({ trial: true });
  const box = await page.locator(wheeling.list).boundingBox();
  if (!box) throw new Error(`${wheeling.list} is not in sight.`);
  const session = await page.context().newCDPSession(page);
  const watch: JSHandle<Frames> = await page.evaluateHandle(`${sourceOf(watchFrames)}(${JSON.stringify(wheeling)})`);
  const stroke = {
    x: box.x + box.width / 2,
    y: box.y + box.height / 2,
    yDistance: wheeling.direction === 'up' ? STROKE_PX : -STROKE_PX,
    speed: SPEED_PX_PER_S,
    gestureSourceType: 'mouse',
    preventFling: true,
  } as const;
  for (let passed = 0, idleStrokes = 0; passed < wheeling.rowCount; ) {
    await session.send('Input.synthesizeScrollGesture', stroke);
    const before = passed;
    passed = await watch.evaluate((frames) => frames.passed.size);
    idleStrokes = passed > before ? 0 : idleStrokes + 1;
    // A slow server may take longer than a stroke.
    if (idleStrokes === PATIENT_STROKES) throw new Error(`The wheel turns, and no row comes after ${passed}.`);
  }
  await session.detach();
  return readFrames(watch);
}

export function steadyWheelFigures(where: string, { frameMs, ownMovesPx }: Wheeled): Figure[] {
  const sorted = frameMs.toSorted((one, other) => one - other);
  return [
    {
      name: `95 % of frames while the wheel turns through ${where}, against a frame`,
      value: sorted[Math.floor(sorted.length * 0.95)] ?? Number.NaN,
      unit: 'ms',
      against: FRAME_MS,
      limit: 1,
    },
    {
      name: `The furthest that the row being read moved by itself in ${where}`,
      value: ownMovesPx.length > 0 ? Math.max(...ownMovesPx) : Number.NaN,
      unit: 'px',
      against: ROUNDING_PX,
      limit: 1,
    },
  ];
}

type Frames = Wheeled & { passed: Set<string>; stop(): void };

function readFrames(watch: JSHandle<Frames>): Promise<Wheeled> {
  return watch.evaluate(({ frameMs, ownMovesPx, stop }) => {
    stop();
    return { frameMs, ownMovesPx };
  });
}

/**
 * Runs inside the page. An intersection observer that begins anew with every frame tells where things were painted, when
 * all that corrects them had been done. Whatever moved the list is the wheel's but for what scripts wrote: so an unseen mark
 * at its beginning gives way by as much, and moves from frame to frame as the wheel has asked.
 */
function watchFrames({ list: listSelector, rows, direction }: Wheeling): Frames {
  const list = document.querySelector(listSelector) as HTMLElement;
  const mark = document.createElement('i');
  mark.style.cssText = 'display: block; height: 0';
  list.prepend(mark);

  let written = 0;
  const offset = Object.getOwnPropertyDescriptor(Element.prototype, 'scrollTop') as PropertyDescriptor;
  const noting = (write: () => void) => {
    const before = offset.get?.call(list);
    write();
    written += offset.get?.call(list) - before;
    mark.style.transform = `translateY(${written}px)`;
  };
  Object.defineProperty(list, 'scrollTop', {
    configurable: true,
    get: offset.get,
    set: (value: number) => noting(() => offset.set?.call(list, value)),
  });
  for (const name of ['scrollTo', 'scrollBy', 'scroll'] as const) {
    const scroll = Element.prototype[name] as (...to: unknown[]) => void;
    list[name] = (...to: unknown[]) => noting(() => scroll.apply(list, to));
  }

  type Painted = Map<Element, { top: number; bottom: number }>;
  const frames: Frames = { frameMs: [], ownMovesPx: [], passed: new Set(), stop: () => cancelAnimationFrame(next) };
  let former: Painted = new Map();
  const look = (entries: IntersectionObserverEntry[]) => {
    const painted: Painted = new Map(entries.map(({ target, boundingClientRect }) => [target, boundingClientRect]));
    const view = entries[0]?.rootBounds;
    const byWheel = (painted.get(mark)?.top ?? 0) - (former.get(mark)?.top ?? 0);

    // The row being read is the one in the middle of the view, before or after what the wheel has moved in this frame.
    const middle = view ? (view.top + view.bottom) / 2 : Number.NaN;
    const moves = [];
    for (const [row, is] of painted) {
      const was = former.get(row);
      const isRead = was && [was, is].some(({ top, bottom }) => top <= middle && bottom > middle);
      if (!isRead || row === mark || !row.isConnected) continue;
      // Its sender's name may come or go above a text that stays.
      for (const edge of ['top', 'bottom'] as const) moves.push(Math.abs(is[edge] - was[edge] - byWheel));
    }
    if (moves.length > 0) frames.ownMovesPx.push(Math.min(...moves));
    former = painted;
  };

  let inSight: Element[] = [];
  const findRowsInSight = () => {
    const view = list.getBoundingClientRect();
    inSight = [];
    for (const row of list.querySelectorAll(rows)) {
      const { top, bottom } = row.getBoundingClientRect();
      const [isBelowTop, isAboveBottom] = [bottom > view.top, top < view.bottom];
      if (isBelowTop && isAboveBottom) inSight.push(row);
      // A long step between two frames leaves some out.
      if (direction === 'up' ? isBelowTop : isAboveBottom) frames.passed.add(row.id);
    }
  };

  const painting = new IntersectionObserver(look, { root: list });
  const watchNext = (tickedAt: number) => {
    // On a busy machine the former frame's may not have been handed over yet.
    const entries = painting.takeRecords();
    if (entries.length > 0) look(entries);
    painting.disconnect();
    for (const element of [mark, ...inSight]) painting.observe(element);
    setTimeout(() => {
      frames.frameMs.push(performance.now() - tickedAt);
      findRowsInSight();
    });
    next = requestAnimationFrame(watchNext);
  };
  let next = requestAnimationFrame(watchNext);
  return frames;
}
