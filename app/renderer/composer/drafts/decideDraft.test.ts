import { expect, test } from 'vitest';
import { type DraftDecision, type DraftFacts, decideDraft, gistOf } from './decideDraft';

const draft = (message: string, more = {}) => ({ message, ...more });
const past = (...messages: string[]) => new Set(messages.map((message) => gistOf(draft(message))));

/** A chat that nothing is written in, and of which the server has just sent a notice. */
const QUIET: DraftFacts = {
  told: null,
  source: 'notice',
  known: null,
  written: null,
  push: 'answered',
  past: new Set(),
  isRemovalDue: false,
  isTyping: false,
  isFieldLent: false,
};
const OLD = { known: draft('Old'), written: draft('Old'), past: past('Old') };
const TYPED_ON = { ...OLD, written: draft('Old and new') };
const ELSEWHERE = { told: draft('From the phone') };
const SENT = { told: draft('Yes'), past: past('Yes') };
const FETCHED = { source: 'entry' } as const;
const AFTER_OUTAGE = { source: 'return' } as const;

const CASES: [DraftDecision, string, Partial<DraftFacts>][] = [
  // Another device writes.
  ['show', 'a draft from another device', ELSEWHERE],
  ['show', 'another device goes on from our draft', { ...OLD, told: draft('Old and more') }],
  ['show', 'another device empties our draft, or sends it', OLD],
  [
    'show',
    'another device closes the reply of our draft',
    { ...OLD, known: draft('Old', { repliedMessageId: '1' }), told: draft('Old') },
  ],
  ['show', 'the words of a sent message, written again elsewhere', SENT],
  ['keep', 'another device writes while somebody types here', { ...TYPED_ON, ...ELSEWHERE, isTyping: true }],
  ['keep', 'it does while our words pick a target for a forward', { ...OLD, ...ELSEWHERE, isFieldLent: true }],
  ['show', 'it does while a target is picked from an empty field', { ...ELSEWHERE, isFieldLent: true }],

  // The answer to a push is on its way.
  ['agree', 'the answer to the last push', { ...OLD, told: draft('Old', { repliedMessage: undefined }) }],
  [
    'keep',
    'the late answer to an earlier push',
    { ...TYPED_ON, told: draft('Old'), known: draft('Old and new'), push: 'awaited' },
  ],
  [
    'keep',
    'the same when the last one is overdue',
    { ...TYPED_ON, told: draft('Old'), known: draft('Old and new'), push: 'overdue' },
  ],
  ['keep', 'a late answer after the field was emptied', { told: draft('Old'), past: past('Old'), push: 'awaited' }],
  [
    'keep',
    'an entry that was read before our push arrived',
    { ...TYPED_ON, ...FETCHED, told: draft('Older'), push: 'awaited' },
  ],
  ['agree', 'an entry in which our message seems to have ended the draft', { ...OLD, ...FETCHED }],
  ['keep', 'the removal for a message, behind which the line has swallowed our push', { ...OLD, push: 'overdue' }],
  ['show', 'another device, when nobody waits for an answer any more', { ...OLD, ...ELSEWHERE, push: 'overdue' }],

  // A message leaves.
  ['keep', 'the removal for a message from here, when more is written', { ...OLD, isRemovalDue: true }],
  ['keep', 'a sent draft in an entry that its message has overtaken', { ...SENT, ...FETCHED }],
  [
    'keep',
    'an older draft in an entry, when its newer words have left',
    { ...FETCHED, told: draft('Old'), past: past('Old', 'New') },
  ],
  ['show', 'another device writes while a message waits for the line', { ...SENT, ...FETCHED, ...ELSEWHERE }],

  // The writer may only read.
  ['keep', 'the draft ends while its newer words are withheld', { ...TYPED_ON, push: 'withheld' }],
  ['show', 'another device writes while newer words are withheld', { ...TYPED_ON, ...ELSEWHERE, push: 'withheld' }],

  // The line is back.
  ['agree', 'an outage in which nothing was written', { ...AFTER_OUTAGE, ...OLD, told: draft('Old') }],
  ['keep', 'written on during an outage', { ...AFTER_OUTAGE, ...TYPED_ON, told: draft('Old') }],
  [
    'keep',
    'emptied during an outage',
    { ...AFTER_OUTAGE, ...OLD, written: null, known: null, push: 'awaited', told: draft('Old') },
  ],
  ['keep', 'sent during an outage', { ...AFTER_OUTAGE, ...SENT }],
  ['keep', 'written during an outage, while another device has sent the old draft', { ...AFTER_OUTAGE, ...TYPED_ON }],
  ['show', 'another device has written during an outage', { ...AFTER_OUTAGE, ...OLD, ...ELSEWHERE }],
  ['show', 'it has emptied the draft during an outage', { ...AFTER_OUTAGE, ...OLD }],
  ['show', 'it has written after ours was sent', { ...AFTER_OUTAGE, ...ELSEWHERE, past: past('Yes') }],
  [
    'show',
    'it has written after ours was emptied',
    { ...AFTER_OUTAGE, ...OLD, ...ELSEWHERE, written: null, known: null, push: 'awaited' },
  ],
  ['join', 'both have written during an outage', { ...AFTER_OUTAGE, ...TYPED_ON, ...ELSEWHERE, push: 'awaited' }],
  [
    'join',
    'it has written, and here a reply has begun',
    { ...AFTER_OUTAGE, ...ELSEWHERE, written: draft('', { repliedMessageId: '1' }), push: 'awaited' },
  ],
  ['join', 'both have, here only just now', { ...AFTER_OUTAGE, ...TYPED_ON, ...ELSEWHERE, isTyping: true }],
  ['keep', 'both have, and ours holds all the other words', { ...AFTER_OUTAGE, ...TYPED_ON, told: draft('Old and') }],
  [
    'show',
    'both have, and all our words are in the others',
    { ...AFTER_OUTAGE, ...TYPED_ON, told: draft('Old and newer') },
  ],
];

test.each(CASES)('%s: %s', (decision, _name, facts) => {
  expect(decideDraft({ ...QUIET, ...facts })).toBe(decision);
});
