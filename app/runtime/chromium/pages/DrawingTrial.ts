import { type Deferred, deferred, withinTime } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { drawOnce } from './inPage/drawOnce';
import { sourceOf } from './sourceOf';

/** Of the processor's time, so that a busy machine refuses nobody's picture. */
const MOST_WORK_S = 0.5;
const PATIENCE_MS = 5000;

export const MOST_BYTES = 100_000;
const MOST_REFERENCES = 20;
const REFERENCE = /\bhref\s*=|url\(/gi;

const PLAIN_BYTES = 10_000;
const PLAIN_PARTS =
  '[?]xml|svg|g|path|circle|ellipse|rect|line|polygon|polyline|text|tspan|title|defs|linearGradient|radialGradient|stop';
/** Anything but shapes, texts and gradients in plain spelling: of the rest a few bytes can be the work of hours. */
const INTRICATE = new RegExp(String.raw`<(?!/?(?:${PLAIN_PARTS})[\s/>])|&|style|filter|data:|[^\P{Cc}\s]`, 'iu');

interface Question {
  drawing: Buffer;
  isQuick: Deferred<boolean>;
}

function isBeyondBounds(drawing: Buffer): boolean {
  if (drawing.length > MOST_BYTES) return true;
  const references = drawing.toString().match(REFERENCE) ?? [];
  return references.length > MOST_REFERENCES;
}

function isPlain(drawing: Buffer): boolean {
  return drawing.length <= PLAIN_BYTES && !INTRICATE.test(drawing.toString());
}

/**
 * Knows plain drawings by their text, and draws the others one after the other in a hidden page, which has a process of its
 * own and ends with a drawing that holds it up.
 */
export class DrawingTrial {
  private readonly questions: Question[] = [];
  private isRunning = false;

  constructor(private readonly engine: Engine) {}

  async isQuick(drawing: Buffer): Promise<boolean> {
    if (isBeyondBounds(drawing)) return false;
    if (isPlain(drawing)) return true;
    const question = { drawing, isQuick: deferred<boolean>() };
    this.questions.push(question);
    if (!this.isRunning) void this.run();
    return question.isQuick.promise;
  }

  private async run(): Promise<void> {
    this.isRunning = true;
    while (this.questions.length > 0) {
      await this.engine
        .withHiddenPage((page) => this.answerIn(page))
        .catch(() => this.questions.shift()?.isQuick.resolve(false));
    }
    this.isRunning = false;
  }

  private async answerIn(page: Link): Promise<void> {
    await page.send('Performance.enable', { timeDomain: 'threadTicks' });
    for (let [question] = this.questions; question; [question] = this.questions) {
      const workBefore = await readWork(page);
      await withinTime(draw(page, question.drawing), PATIENCE_MS, 'It hangs').catch((error) => {
        page.tell('Page.crash');
        throw error;
      });
      question.isQuick.resolve((await readWork(page)) - workBefore < MOST_WORK_S);
      this.questions.shift();
    }
  }
}

function draw(page: Link, drawing: Buffer): Promise<unknown> {
  const expression = `${sourceOf(drawOnce)}("data:image/svg+xml;base64,${drawing.toString('base64')}")`;
  return page.send('Runtime.evaluate', { expression, awaitPromise: true });
}

async function readWork(page: Link): Promise<number> {
  const { metrics } = await page.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0;
}
