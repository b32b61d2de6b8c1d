import { appendFileSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { messageOf, withinTime } from '../../app/runtime/common/promises';
import type { RunningApp } from '../support/RunningApp';
import type { World } from '../support/World';
import type { Step } from './Deed';
import { lookAround, type Thing } from './eyes';
import { Fate } from './Fate';
import { Hands } from './Hands';
import { Laws } from './Laws';
import { Ledger } from './Ledger';
import { Sends } from './Sends';

/** For a restart on a busy machine, and all that waits to leave behind it. */
const LONGEST_STEP_MS = 150_000;

/** One way through the program, step by step. Anna walks; people, server and line do the rest. */
export class Walk {
  readonly steps: Step[] = [];
  readonly fate: Fate;
  private readonly begun = Date.now();
  private readonly hands: Hands;
  private readonly laws: Laws;
  private readonly sends: Sends;
  private readonly ledger: Ledger;

  private constructor(
    { server }: Pick<World, 'server'>,
    private readonly app: RunningApp,
    /** For its steps, in words and to be walked again. */
    private readonly folder: string,
  ) {
    mkdirSync(folder, { recursive: true });
    writeFileSync(this.diary, '');
    const [{ id }] = server.accounts;
    const log = (what: string) => this.log(what);
    this.fate = new Fate(server, app, log);
    this.hands = new Hands(app, log);
    this.laws = new Laws(server, app, id, this.hands, this.fate);
    this.sends = new Sends(server, id);
    this.ledger = new Ledger(server, app, id, this.hands, this.fate);
  }

  static async begin({ server, launch }: Pick<World, 'server' | 'launch'>, folder: string): Promise<Walk> {
    // Two downloads in a row would leave the test's browser waiting for a page that never comes.
    process.env.PLAYWRIGHT_SKIP_NAVIGATION_CHECK = '1';
    server.knobs.addSamples();
    server.knobs.letPeopleAnswer(500);
    server.knobs.letPeoplePickUp(500);
    const anna = await (await launch({ hasDevices: true })).signIn(server.accounts[0]);
    const walk = new Walk({ server }, anna, folder);
    await walk.follow();
    return walk;
  }

  /** What could be pressed just now, in one of her windows. */
  async look(window: number): Promise<{ things: Thing[]; window: string }> {
    const shown = await this.app.inHost(({ runtime }) =>
      runtime.windows.all().flatMap(({ state, contents }) => (state.isVisible ? contents.navigation.url : [])),
    );
    const pages = this.app.pages().filter((page) => shown.includes(page.url()));
    const page = pages[window % pages.length] ?? this.app.page;
    const things = await page.evaluate(lookAround).catch(() => []);
    return { things, window: new URL(page.url()).pathname };
  }

  /** Gives the laws that it has broken. */
  async take(step: Step): Promise<string[]> {
    this.steps.push(step);
    const breaches = await withinTime(this.go(step), LONGEST_STEP_MS, 'nothing goes on any more').catch((error) => [
      `FROZEN: ${messageOf(error)}`,
    ]);
    for (const breach of breaches) this.log(`BREACH ${breach}`);
    return breaches;
  }

  private async go(step: Step): Promise<string[]> {
    if ('breaks' in step) {
      await this.fate.interrupt(step.breaks);
      if (step.breaks === 'quit' || step.breaks === 'crash') await this.follow();
      const breaches = [...(await this.ledger.settle()), ...this.sends.judge()];
      return step.breaks === 'a second look' ? [...breaches, ...(await this.ledger.compareAnew())] : breaches;
    }
    const [written] = await Promise.all([this.hands.do(step.deed), step.blow && this.fate.strike(step.blow)]);
    if (written) this.ledger.add(written);
    return [...(await this.laws.judge(written)), ...this.sends.judge()];
  }

  /** At the start of each program. */
  private async follow(): Promise<void> {
    await this.hands.begin();
    await this.sends.follow(this.app.page);
  }

  /** What can be seen in the end, and all that it takes to walk it again. */
  async save(breaches: string[]): Promise<void> {
    writeFileSync(join(this.folder, 'walk.json'), JSON.stringify({ breaches, steps: this.steps }));
    await this.app.page.screenshot({ path: join(this.folder, 'last.png'), timeout: 5000 }).catch(() => {});
  }

  private get diary(): string {
    return join(this.folder, 'steps.txt');
  }

  /** At once, for a walk that doesn't end. */
  private log(what: string): void {
    appendFileSync(this.diary, `${((Date.now() - this.begun) / 1000).toFixed(1)} ${what}\n`);
  }
}
