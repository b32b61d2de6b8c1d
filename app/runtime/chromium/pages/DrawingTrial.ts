import { type Deferred, deferred, withinTime } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { drawOnce } from './inPage/drawOnce';
import { sourceOf } from './sourceOf';

/** Of the processor's time, so that a busy machine refuses nobody's picture. */
const MOST_WORK_S = 0.5;
const PATIENCE_MS = 5000;

interface Question {
  drawing: Buffer;
  isQuick: Deferred<boolean>;
}

/** Draws one after the other in a hidden page, which has a process of its own and ends with a drawing that holds it up. */
export class DrawingTrial {
  private readonly questions: Question[] = [];
  private isRunning = false;

  constructor(private readonly engine: Engine) {}

  isQuick(drawing: Buffer): Promise<boolean> {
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
