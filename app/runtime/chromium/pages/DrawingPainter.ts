import { createHash } from 'node:crypto';
import { type Deferred, deferred, ignore, withinTime } from '../../common/promises';
import type { Link } from '../engine/Pipe';
import { paintDrawing } from './inPage/paintDrawing';
import { sourceOf } from './sourceOf';

export const MOST_BYTES = 100_000;
/** Each can repeat all that the others show: within a second such a drawing takes hundreds of megabytes. */
const MOST_REFERENCES = 20;
const REFERENCE = /\bhref\s*=|url\(/gi;

/** A drawing takes some milliseconds. */
const USUAL_MS = 500;
const PATIENCE_MS = 3000;
const START_LIMIT_MS = 10_000;
/** A page asks for a lost picture again each time it draws the place. */
const REFUSAL_MS = 10 * 60_000;
/** A new page takes as long as many drawings. One at rest has 12 MB. */
const REST_MS = 10_000;
/** Stickers come again each time their chat is opened. */
const MOST_KEPT = 100;
const MOST_KEPT_LENGTH = 100_000;

/** As an expression for the hidden page. */
const workOn = (drawing: Buffer, wantedSide?: number) =>
  `${sourceOf(paintDrawing)}("data:image/svg+xml;base64,${drawing.toString('base64')}", ${wantedSide})`;
const BLANK = workOn(Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>'));

function isBeyondBounds(drawing: Buffer): boolean {
  if (drawing.length > MOST_BYTES) return true;
  const references = drawing.toString().match(REFERENCE) ?? [];
  return references.length > MOST_REFERENCES;
}

type OpenPage = () => Promise<{ page: Link; close(): void }>;

async function paintIn(page: Link, expression: string, patienceMs: number): Promise<string | undefined> {
  const painting = page.send('Runtime.evaluate', { expression, awaitPromise: true });
  const { result } = await withinTime(painting, patienceMs, 'It hangs').catch((error) => {
    page.tell('Page.crash');
    throw error;
  });
  return result.value;
}

/** A hidden page, which has a process of its own and ends with a drawing that holds it up. */
class Easel {
  private hidden: ReturnType<OpenPage> | undefined;
  private restTimer: NodeJS.Timeout | undefined;

  constructor(
    private readonly openHiddenPage: OpenPage,
    private readonly patienceMs: number,
  ) {}

  /** Fails when it takes too long. */
  async paint(work: string): Promise<string | undefined> {
    clearTimeout(this.restTimer);
    const isFirst = !this.hidden;
    this.hidden ??= this.openHiddenPage();
    try {
      const { page } = await this.hidden;
      // A page's first drawing takes many times as long as any other, and must not be blamed for it.
      if (isFirst) await paintIn(page, BLANK, START_LIMIT_MS);
      return await paintIn(page, work, this.patienceMs);
    } catch (error) {
      this.leave();
      throw error;
    } finally {
      this.restTimer = setTimeout(() => this.leave(), REST_MS).unref();
    }
  }

  private leave(): void {
    this.hidden?.then(({ close }) => close(), ignore);
    this.hidden = undefined;
  }
}

/** The last to come is the first to be painted: a flood of bad ones holds up nothing that is asked for after it. */
class Pile {
  private readonly waiting: { work: string; painted: Deferred<string | undefined> }[] = [];

  constructor(private readonly freeEasels: Easel[]) {}

  paint(work: string): Promise<string | undefined> {
    const painted = deferred<string | undefined>();
    this.waiting.push({ work, painted });
    const easel = this.freeEasels.pop();
    if (easel) void this.paintAll(easel);
    return painted.promise;
  }

  private async paintAll(easel: Easel): Promise<void> {
    for (let next = this.waiting.pop(); next; next = this.waiting.pop()) {
      await easel.paint(next.work).then(next.painted.resolve, next.painted.reject);
    }
    this.freeEasels.push(easel);
  }
}

/**
 * Makes pictures of drawings (SVG). One that takes too long is tried once more, behind others like it: so it holds up no good
 * one, and a busy machine loses none.
 */
export class DrawingPainter {
  private readonly pile: Pile;
  private readonly patientPile: Pile;
  /** By the drawing's content, the latest last. */
  private readonly kept = new Map<string, string>();
  /** What has taken too long, by its content. */
  private readonly refused = new Set<string>();

  constructor(openHiddenPage: OpenPage) {
    // One alone leaves a page of stickers waiting.
    this.pile = new Pile([USUAL_MS, USUAL_MS].map((patienceMs) => new Easel(openHiddenPage, patienceMs)));
    this.patientPile = new Pile([new Easel(openHiddenPage, PATIENCE_MS)]);
  }

  /** Answers a drawing that holds nothing but the picture of this one, and nothing if it cannot be painted. */
  async paint(drawing: Buffer, wantedSide?: number): Promise<string | undefined> {
    if (isBeyondBounds(drawing)) return undefined;
    const work = workOn(drawing, wantedSide);
    const key = createHash('sha256').update(work).digest('base64');
    if (this.refused.has(key)) return undefined;
    const picture =
      this.kept.get(key) ??
      (await this.pile
        .paint(work)
        .catch(() => this.patientPile.paint(work))
        .catch(() => this.refuse(key)));
    if (picture && picture.length <= MOST_KEPT_LENGTH) this.keep(key, picture);
    return picture;
  }

  private keep(key: string, picture: string): void {
    this.kept.delete(key);
    this.kept.set(key, picture);
    const [oldest = ''] = this.kept.keys();
    if (this.kept.size > MOST_KEPT) this.kept.delete(oldest);
  }

  /** Not for good: the machine may have been busy. */
  private refuse(key: string): undefined {
    this.refused.add(key);
    setTimeout(() => this.refused.delete(key), REFUSAL_MS).unref();
  }
}
