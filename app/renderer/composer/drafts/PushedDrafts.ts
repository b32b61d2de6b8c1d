import { serverTime } from '../../core/app-state';
import { DRAFT_TIMEOUT } from '../../core/consts';
import type { Draft } from '../../records/chats';
import { type DraftFacts, gistOf } from './decideDraft';

export const DRAFT_TIMEOUT_MS = DRAFT_TIMEOUT * 1000;

/** What the server was given as a chat's draft, and may therefore say that it is. */
export class PushedDrafts {
  phase: DraftFacts['push'] = 'answered';
  /** All that the text from here has been on the server. After it was sent, an older answer may still hold any of that. */
  readonly past = new Set<string>();
  /** Those of them that the server can hold now. */
  held: ReadonlySet<string>;
  /** Not handed back yet, oldest first. */
  private unanswered: string[] = [];
  private answerTimer?: number;

  constructor(
    gists: string[],
    /** When that was last heard, by the server's clock. */
    public toldAt = 0,
  ) {
    this.held = new Set(gists);
    for (const gist of gists) this.past.add(gist);
  }

  get holdsText(): boolean {
    return [...this.held].some((gist) => gist !== gistOf(null));
  }

  add(draft: Draft | null, hasLine: boolean): void {
    const gist = gistOf(draft);
    this.unanswered.push(gist);
    this.past.add(gist);
    if (hasLine) this.held = new Set([...this.held, gist]);
    this.phase = 'awaited';
    clearTimeout(this.answerTimer);
    this.answerTimer = window.setTimeout(() => {
      this.phase = 'overdue';
    }, DRAFT_TIMEOUT_MS);
  }

  /** The text stays here for now. */
  withhold(): void {
    this.withdraw();
    this.phase = 'withheld';
  }

  /** Nobody will answer them: they never leave, or the server's answer has been fetched. */
  withdraw(): void {
    this.unanswered = [];
    this.phase = 'answered';
    clearTimeout(this.answerTimer);
  }

  /** The server holds this, and it is shown here now. */
  adopt(draft: Draft | null): void {
    const gist = gistOf(draft);
    this.past.add(gist);
    this.held = new Set([gist]);
    this.toldAt = serverTime.now();
  }

  /** The server's own notice. It answers all pushes up to the one that it hands back. */
  handleNotice(told: Draft | null): void {
    const gist = gistOf(told);
    const place = this.unanswered.indexOf(gist);
    // The end of a draft may be that of an earlier one, which a message has used up.
    const isAnswer = told ? place >= 0 : place === 0;
    if (isAnswer) this.unanswered = this.unanswered.slice(place + 1);
    const isOver = this.unanswered.length === 0 || (this.phase === 'overdue' && !isAnswer);
    if (isOver && this.phase !== 'withheld') this.withdraw();
    if (!told || !isAnswer) this.past.clear();
    const before = this.held;
    this.held = new Set([gist, ...this.unanswered]);
    this.toldAt = serverTime.now();
    // A chat's entry that was read before this notice may come only now.
    for (const each of [...before, ...this.held]) this.past.add(each);
  }
}
