import type { Draft } from '../../records/chats';

export const textOf = (draft: Draft | null) => (typeof draft?.message === 'string' ? draft.message : '');

/** What tells one draft from another when the server hands it back. */
export function gistOf(draft: Draft | null): string {
  return JSON.stringify([textOf(draft).trim(), draft?.repliedMessageId ?? '', String(draft?.forwardMessageId ?? '')]);
}

export interface DraftFacts {
  /** What the server says that the chat's draft is. */
  told: Draft | null;
  /**
   * How it says so: in a notice, which comes in order; in a chat's entry, which may have been read earlier; or in an entry
   * that was read after an outage, during which another device may have written.
   */
  source: 'notice' | 'entry' | 'return';
  /** What it was last given or heard to hold. */
  known: Draft | null;
  /** What is written here, or was when the chat was left. */
  written: Draft | null;
  /**
   * Whether it has handed back what it was given. That is overdue when it takes long: the line may be dead. A text is
   * withheld while its writer may only read.
   */
  push: 'answered' | 'awaited' | 'overdue' | 'withheld';
  /** The gists of all that it may still hold from before. */
  past: ReadonlySet<string>;
  /** A message has left since the last push. The server ends the draft for it, whatever that says by then. */
  isRemovalDue: boolean;
  isTyping: boolean;
  /** Words for other chats stand in the field. */
  isFieldLent: boolean;
}

/**
 * - `agree`: nothing is new.
 * - `show`: another device has written. Its words take the place of ours.
 * - `keep`: ours are newer. They stay, and the server is given them again.
 * - `join`: neither device can have seen the other's words. Both stay.
 */
export type DraftDecision = 'agree' | 'show' | 'keep' | 'join';

export function decideDraft(facts: DraftFacts): DraftDecision {
  const { told, source, known, written, push, past } = facts;
  const isFromHere = told !== null && past.has(gistOf(told));
  if (gistOf(told) === gistOf(source === 'return' ? written : known)) return 'agree';
  // The records take each message of ours for the end of the draft.
  if (!told && source === 'entry') return 'agree';
  // Only words that the server has handed back, and that no message has left after, can have been ended elsewhere.
  if (!told && (facts.isRemovalDue || push !== 'answered')) return 'keep';
  if (source === 'return') {
    if (isFromHere) return 'keep';
    // All that stands here has been on the server, and the other device has gone on from there.
    if (push === 'answered' && gistOf(written) === gistOf(known)) return 'show';
    const [theirs, ours] = [textOf(told).trim(), textOf(written).trim()];
    if (ours.startsWith(theirs)) return ours ? 'keep' : 'show';
    // A reply or a forward may have no words yet.
    const isContained = theirs.startsWith(ours) && (ours || gistOf(written) === gistOf(null));
    return isContained ? 'show' : 'join';
  }

  if (facts.isTyping || (facts.isFieldLent && written)) return 'keep';
  const isOlder = push === 'awaited' || (push === 'overdue' && (source === 'entry' || isFromHere));
  // Ours has left as a message, and the server may tell of it until it has read that message.
  const hasLeft = isFromHere && !known && source === 'entry';
  return isOlder || hasLeft ? 'keep' : 'show';
}
