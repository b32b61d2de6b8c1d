import { DRAFT_TIMEOUT } from '../../core/consts';
import type { Draft } from '../../records/chats';

export const DRAFT_TIMEOUT_MS = DRAFT_TIMEOUT * 1000;

export const textOf = (draft: Draft | null) => (typeof draft?.message === 'string' ? draft.message : '');

/** What tells one draft from another when the server hands it back. */
export function gistOf(draft: Draft | null): string {
  return JSON.stringify([textOf(draft).trim(), draft?.repliedMessageId ?? '', String(draft?.forwardMessageId ?? '')]);
}

/** What the server was given as a chat's draft. It tells late answers to that from what another device has written. */
export class PushedDrafts {
  /** Not yet handed back by the server. Until then, what it says of the draft is older than ours. */
  private unconfirmed: string[] = [];
  /** Holds on when the wait for a confirmation is given up: a line may be dead long before anybody knows. */
  isUnanswered = false;
  /** The server ends the draft for a sent message. That says nothing of what has been typed since. */
  private expectsRemoval = false;
  /** What the field's text has been on the server. After it was sent, an older answer may still hold any of that. */
  private readonly past = new Set<string>();
  private confirmTimer?: number;

  add(draft: Draft | null): void {
    this.isUnanswered = true;
    this.unconfirmed.push(gistOf(draft));
    this.remember(draft);
    this.stopWaiting();
    this.confirmTimer = window.setTimeout(() => this.unconfirmed.splice(0), DRAFT_TIMEOUT_MS);
  }

  /** The line has broken: nobody will answer them, not even those that had left. */
  withdraw(): void {
    this.unconfirmed = [];
    this.isUnanswered = false;
  }

  expectRemoval(): void {
    this.expectsRemoval = true;
  }

  /** Answers whether the server says this because of something that was done here. */
  handleAnswer(draft: Draft | null, isMessageLeaving: boolean): boolean {
    const confirmed = this.unconfirmed.splice(0, this.unconfirmed.indexOf(gistOf(draft)) + 1);
    const isOurDoing = confirmed.length > 0 || (!draft && this.expectsRemoval);
    this.expectsRemoval = false;
    this.isUnanswered = this.unconfirmed.length > 0;
    const isWrittenElsewhere = confirmed.length === 0 && !isMessageLeaving;
    if (!draft || isWrittenElsewhere) this.past.clear();
    return isOurDoing;
  }

  /** All that the server may hold of the field's text. */
  get gists(): string[] {
    return [...this.past];
  }

  /** The chat was left during an outage: the server still holds what it held then. */
  recall(gists: string[] = []): void {
    for (const gist of gists) this.past.add(gist);
  }

  remember(draft: Draft | null): void {
    this.past.add(gistOf(draft));
  }

  remembers(draft: Draft): boolean {
    return this.past.has(gistOf(draft));
  }

  stopWaiting(): void {
    clearTimeout(this.confirmTimer);
  }
}
