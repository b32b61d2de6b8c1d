import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { RunningApp } from '../support/RunningApp';
import type { World } from '../support/World';
import type { Step } from './Deed';
import { lookAround, type Thing } from './eyes';
import { Fate } from './Fate';
import { Hands } from './Hands';
import { Laws } from './Laws';
import { Ledger } from './Ledger';

/** One way through the program, step by step. Anna walks; people, server and line do the rest. */
export class Walk {
  readonly steps: Step[] = [];
  readonly fate: Fate;
  private readonly begun = Date.now();
  private readonly lines: string[] = [];
  private readonly hands: Hands;
  private readonly laws: Laws;
  private readonly ledger: Ledger;

  private constructor(
    { server }: Pick<World, 'server'>,
    private readonly app: RunningApp,
  ) {
    const [{ id }] = server.accounts;
    const log = (what: string) => void this.lines.push(`${((Date.now() - this.begun) / 1000).toFixed(1)} ${what}`);
    this.fate = new Fate(server, app, log);
    this.hands = new Hands(app, log);
    this.laws = new Laws(server, app, id, this.hands);
    this.ledger = new Ledger(server, app, id, this.hands, this.fate);
  }

  static async begin({ server, launch }: Pick<World, 'server' | 'launch'>): Promise<Walk> {
    server.knobs.addSamples();
    server.knobs.letPeopleAnswer(500);
    server.knobs.letPeoplePickUp(500);
    const walk = new Walk({ server }, await (await launch({ hasDevices: true })).signIn(server.accounts[0]));
    await walk.hands.begin();
    return walk;
  }

  /** What could be pressed just now, in one of her windows. */
  async look(window: number): Promise<{ things: Thing[]; window: string }> {
    const pages = this.app.pages();
    const page = pages[window % pages.length] ?? this.app.page;
    const things = await page.evaluate(lookAround).catch(() => []);
    return { things, window: new URL(page.url()).pathname };
  }

  /** Gives the laws that it has broken. */
  async take(step: Step): Promise<string[]> {
    this.steps.push(step);
    if ('breaks' in step) {
      await this.fate.interrupt(step.breaks);
      if (step.breaks === 'quit') await this.hands.begin();
      return this.note(await this.ledger.settle());
    }
    const [written] = await Promise.all([this.hands.do(step.deed), step.blow && this.fate.strike(step.blow)]);
    if (written) this.ledger.add(written);
    return this.note(await this.laws.judge(written));
  }

  /** What happened, in words. */
  tell(): string {
    return this.lines.join('\n');
  }

  /** The steps, in words and to be walked again, and what can be seen now. */
  async save(folder: string, breaches: string[]): Promise<void> {
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, 'steps.txt'), this.tell());
    writeFileSync(join(folder, 'walk.json'), JSON.stringify({ breaches, steps: this.steps }));
    await this.app.page.screenshot({ path: join(folder, 'last.png'), timeout: 5000 }).catch(() => {});
  }

  private note(breaches: string[]): string[] {
    this.lines.push(...breaches.map((breach) => `BREACH ${breach}`));
    return breaches;
  }
}
