/*
 * Shows one chat entry at a time in a browser page and checks what a person sees in its row:
 * lines, marks, icons, layout and time. Tests mount the list with show, which returns the first
 * row, and mostly read it back with body as lines followed by mark labels. Later changes come as
 * bus or socket events, or by moving the clock, once the row stands, so those tests also prove
 * that a shown row keeps itself up to date. Each list's remover is handed to the stage, which runs
 * it on close.
 */
import { page } from '@vitest/browser/context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { encryptText } from '../../core/cipher';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { type ChatAttributes, targetChoice } from '../../records/chats';
import { groupEntry, incoming, messageId, onBus, onSocket, privateEntry } from '../../records/chats/chats.fixture';
import { stageEachTest, visibleLines } from '../../testing';
import { recordCalls } from '../../testing/recordCalls';
import { rows } from '../testing/chatsStage';
import { fileOf, said, sent } from '../testing/sampleRows';
import { showList } from '../testing/showList';

/**
 * Put into the row as markup, this would become an img element; as text it can be read back letter
 * by letter.
 */
const HOSTILE = '<img src=x onerror=alert(1)>';
/**
 * The English text of message-not-valid-last-message in rowTexts. The two have to change together.
 */
const NOT_VALID = 'Failed to load message';
const stage = stageEachTest();

beforeEach(() => {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna', type: 1 });
  runServerVersion('1.11.0');
});
// Restored here and not at the end of a test, because a failed expectation would skip that and
// leave the next test with a fake clock.
afterEach(() => vi.useRealTimers());

/**
 * The list holds this entry alone, so its row is the first. The cast hides a missing row, which
 * then fails at the first use of the result.
 */
function show(entry: ChatAttributes): HTMLElement {
  stage.onClose(showList(stage.page, [entry]).remove);
  return rows()[0] as HTMLElement;
}

/** What a person reads below the name: the lines, then the marks by their labels. */
function body(row = rows()[0] as HTMLElement): (string | null)[] {
  const part = row.querySelector('.contact-details__main') as HTMLElement;
  // The brackets keep a mark apart from a line of text: ['Hi', '(Read)'] is one line and one mark.
  const marks = [...part.querySelectorAll('[role="img"]')].map((mark) => `(${mark.ariaLabel})`);
  return [...visibleLines(part), ...marks];
}

const person = (fields?: ChatAttributes) => privateEntry('ben', fields);
const group = (fields?: ChatAttributes, room?: ChatAttributes['room']) => groupEntry('team', fields, room);
const draftMessage = { message: 'Not yet' };
/**
 * The empty message stands before the spread, so a case may replace it. With no text, draftLine
 * falls back to the reply or the forward.
 */
const waiting = (draft: object) => person({ ...sent('Hi'), draftMessage: { message: '', ...draft } });

// Each entry is made by a function, so it is built inside its test, after beforeEach has set the
// user, and not while the table is read.
test.each<[string, () => ChatAttributes, string[]]>([
  ['a private text', () => person({ ...said('Hi'), unreadCount: 99 }), ['Hi', '99']],
  ['a text in a group', () => group({ ...said('Hi'), unreadCount: 100 }), ['Ben', 'Hi', '99+']],
  [
    'saved messages',
    () => ({ ...sent('Hi'), _id: 'own', roomID: '4-anna', chatType: 4, favorites: {}, unreadCount: 3 }),
    ['Hi'],
  ],
  ['an own text', () => group(sent('Hi')), ['Me', 'Hi', '(Delivered)']],
  ['an own text that was read', () => person({ ...sent('Hi'), lastOutgoingMessageSeenBy: 1 }), ['Hi', '(Read)']],
  ['a text on its way', () => person(sent('Hi', { isSending: true })), ['Hi']],
  ['a file on its way', () => person(sent('', { ...fileOf('image/png'), isSending: true })), ['Photo', '(Sending)']],
  ['a failed text', () => person(sent('Hi', { isFailed: true })), ['Hi', '(Not sent)']],
  ['a draft', () => person({ ...sent('Hi'), draftMessage }), ['Draft', 'Not yet']],
  [
    'a reply without text',
    () => waiting({ repliedMessage: { type: 1, message: 'Lunch?' } }),
    ['Draft', 'Reply: Lunch?'],
  ],
  ['a reply to who knows what', () => waiting({ repliedMessageId: 'a' }), ['Draft', 'Reply']],
  ['a forward', () => waiting({ forwardMessage: [fileOf('image/png')] }), ['Draft', 'Forward: Photo']],
  ['forwards', () => waiting({ forwardMessageId: ['a', 'b'] }), ['Draft', 'Forward: 2 messages']],
  ['a draft beside unread messages', () => person({ ...said('Hi'), draftMessage, unreadCount: 1 }), ['Hi', '1']],
  ["a reader's draft", () => group({ ...said('Hi'), draftMessage, isReadOnly: 1 }), ['Ben', 'Hi']],
  ['a mention', () => group({ unreadCount: 1, unreadMentionsCount: 2 }), ['1', '(You were mentioned)']],
  ['a mention that was read', () => group({ unreadCount: 0, unreadMentionsCount: 2 }), []],
  ['a mention in private', () => person({ unreadCount: 1, unreadMentionsCount: 2 }), ['1']],
  ['a text without text', () => person(said('Hi', { message: '' })), [NOT_VALID]],
  ['a text that is no cipher', () => person(said('', { message: 'zz' })), ['zz']],
  ['an entry without its room', () => ({ ...group(said('Hi')), room: undefined }), ['Ben', NOT_VALID]],
  ['a room for phones', () => group({ ...said('Hi'), unreadCount: 4 }, { mobileOnlyMessageAccess: 1 }), [NOT_VALID]],
  ['a room closed to guests only', () => group(said('Hi'), { guestMessageAccessForbidden: 1 }), ['Ben', 'Hi']],
  ['a request to a group', () => group({ waitingForJoinApprove: 1 }), ['Group join request submitted']],
  [
    'a request to a channel',
    () => group({ waitingForJoinApprove: 1 }, { readOnly: 1 }),
    ['Channel join request submitted'],
  ],
])('%s', (_name, entry, expected) => {
  // The whole list is compared, so an extra line or mark fails as well: ['Hi'] also proves that
  // there is no counter and no mark.
  expect(body(show(entry()))).toEqual(expected);
});

// Signs without text of their own, found by selector. For the upload, a progress of 30 leaves a
// rest of 100 - 30 = 70, and the ring has to show that as its dash offset.
test.each<[string, () => ChatAttributes, string]>([
  ['a channel', () => group({ isReadOnly: 1 }), '.contact-header__icon--channel .js-channel-icon'],
  ['a moderated group', () => group({}, { supportedCallTypes: ['conference'] }), '.js-group-conference-icon'],
  ['a group with guests', () => group({}, { hasGuests: true }), '.svg-icon__group--warning'],
  ['a muted chat', () => person({ isMuted: 1, unreadCount: 1 }), '.contact-unread-notification--muted'],
  ['a sound', () => person(said('', fileOf('audio/mpeg'))), '.js-message-media-icon .svg-icon__audio'],
  ['a forward', () => person(said('Hi', { senderType: 2 })), '.js-message-icon svg'],
  [
    'an upload',
    () => person(sent('', { ...fileOf('text/csv'), isFileUploading: true, fileUploadProgress: 30 })),
    '.progress-ring__circle[stroke-dashoffset="70"]',
  ],
])('%s has its sign', (_name, entry, selector) => {
  expect(show(entry()).querySelector(selector)).not.toBeNull();
});

test('a guest cannot hide it in a long name', () => {
  // Fifty times four letters make a name of 200 characters, far wider than the row.
  const row = show(privateEntry('ben', said('Hi'), { name: 'Ben '.repeat(50), type: 4 }));
  const mark = row.querySelector('.contact-header__place') as HTMLElement;
  // Equal widths mean that the word Guest is not cut; the right edge below shows that the name has
  // not pushed it out of the row.
  expect([mark.textContent, mark.scrollWidth]).toEqual(['Guest', mark.clientWidth]);
  expect(mark.getBoundingClientRect().right).toBeLessThan(row.getBoundingClientRect().right);
});

test('a position beside the time leaves the name whole, and shows only where there is room', () => {
  stage.onClose(targetChoice.start());
  channel('chats-channel').trigger(APP_EVENTS.MESSAGE_FORWARD_START, []);
  const user = { position: 'Software engineer' };
  const row = show(privateEntry('ben', said('Hi'), { name: 'Benjamin Okafor', ...user }));
  const [name, place] = ['name', 'place'].map((part) => row.querySelector(`.contact-header__${part}`) as HTMLElement);
  const head = name?.parentElement as HTMLElement;
  const look = (width: number) => {
    row.style.width = `${width}px`;
    // The place counts as seen while its top lies above the lower edge of the head. If it were
    // missing, the comparison with NaN would give false, and the 320 px case would fail.
    const isSeen = Number(place?.getBoundingClientRect().top) < head.getBoundingClientRect().bottom;
    return [name?.scrollWidth === name?.clientWidth, isSeen, head.clientHeight];
  };
  // At 240 px the place has moved below the head's edge, while the name stays whole and the head
  // keeps its 20 px.
  expect([320, 240].map(look)).toEqual([
    [true, true, 20],
    [true, false, 20],
  ]);
});

test('markup stays text as name, sender, file name, draft and typing user, and a long name stays in its row', () => {
  // One name for two dangers: the markup has to be escaped, and 300 letters without a blank cannot
  // wrap.
  const name = HOSTILE + 'W'.repeat(300);
  const row = show(group(said('', { ...fileOf('text/csv', HOSTILE), user: { _id: 'ben', name: HOSTILE } }), { name }));
  // The body is read after each step, since the draft replaces the message and the typing user
  // replaces the draft.
  const seen = [body()];
  onBus('DRAFT', { roomID: '3-team', draftMessage: { message: HOSTILE } });
  seen.push(body());
  onBus('MESSAGE_TYPING', { roomID: '3-team', userID: 'ben', userName: HOSTILE, type: 1, action: 'typing' });

  expect([...seen, body()]).toEqual([
    [HOSTILE, HOSTILE],
    ['Draft', HOSTILE],
    [HOSTILE, 'typing'],
  ]);
  // The text content equals the raw name only if its markup was not parsed. The search for an img
  // covers the whole row, avatar included.
  expect([row.querySelector('.js-chat-name')?.textContent, row.querySelector('img')]).toEqual([name, null]);
  expect(row.scrollWidth).toBe(row.clientWidth);
});

test('an event of a group tells its news on two lines, and names the person once', () => {
  const serviceMessage = { actionType: 6, userFrom: { _id: 'anna', name: 'Anna Lindgren' } };
  const row = show(group(sent('', { type: 6, serviceMessage }), { name: 'Team' }));
  const line = row.querySelector('.js-message-text') as HTMLElement;
  expect(line.textContent.trim()).toBe('Anna Lindgren changed group photo');
  // The sentence names Anna, so rowPreview leaves out the header with the sender. Its scroll
  // height does not exceed its own height, so no line of it is clipped.
  expect([row.querySelector('.js-message-header'), line.scrollHeight > line.clientHeight]).toEqual([null, false]);
});

// The last column counts lines of 16 px. In a private chat a file name is held to one line by
// isFileName, while a caption makes the preview multiline and may fill two.
test.each([
  ['a file name without blanks', fileOf('text/csv', `${'w'.repeat(80)}.csv`), 1],
  ['a file name with blanks', fileOf('text/csv', `${'report '.repeat(12)}.csv`), 1],
  ['a caption without blanks', { ...fileOf('text/csv'), message: encryptText('w'.repeat(80)) }, 2],
])('%s begins beside its icon', (_name, message, lines) => {
  const line = show(person(said('', message))).querySelector('.js-message-text') as HTMLElement;
  const [icon, text] = [line.firstElementChild, document.createRange()];
  text.selectNodeContents(line.lastChild as Node);
  // The first rectangle of the range is the first line of the text. A precision of -1 accepts a
  // difference of less than 5 px, enough to tell the same line from the next.
  expect(text.getClientRects()[0]?.top).toBeCloseTo(icon?.getBoundingClientRect().top ?? 0, -1);
  expect(line.clientHeight).toBe(16 * lines);
});

test('two people who type and send no stop show for 30 seconds', () => {
  // The clock is faked before the typing events, so that the timers they start are fake too and
  // can be moved by hand.
  vi.useFakeTimers();
  show(group(said('Hi')));
  for (const userName of ['Vera', 'Ben'])
    onBus('MESSAGE_TYPING', { roomID: '3-team', userID: userName, userName, type: 1, action: 'typing' });
  // Vera began first and is named; Ben is only counted.
  expect(body()).toEqual(['Vera and 1 user', 'typing']);

  vi.advanceTimersByTime(30_000);
  expect(body()).toEqual(['Ben', 'Hi']);
});

test('presence, a read notice and a message show at once, and the picture is not asked for again', () => {
  const row = show(privateEntry('ben', sent('Hi'), { avatar: { thumbnail: { nameOnServer: 'ben' } } }));
  const [picture, dot] = [row.querySelector('img'), row.querySelector<HTMLElement>('.js-user-status')];
  expect([picture?.src.endsWith('/api/v2/avatar/user/ben'), dot?.hidden]).toEqual([true, true]);

  onSocket('ONLINE_STATUS', { userId: 'ben', status: 1 });
  onBus('READ_MESSAGES', { roomID: '1-me-ben', maxMessageId: messageId(1) });
  expect([dot?.hidden, dot?.parentElement?.dataset.melboTitle, body()]).toEqual([false, 'online', ['Hi', '(Read)']]);

  onBus('NEW_MESSAGE', incoming('1-me-ben', 2));
  expect(body()).toEqual(['Text 2', '1']);
  // The same element is compared, not an equal one: a row that rebuilt its picture would hold a
  // new img and could load it again.
  expect(row.querySelector('img')).toBe(picture);
});

test.each([
  ['at midnight', new Date(2026, 2, 4, 23, 59)],
  ['on the morning after the machine has slept', new Date(2026, 2, 5, 9)],
])("%s, today's time becomes a date", (_when, later) => {
  // The row is shown at 23:59 on 4 March, as month 2 is March. In the first case 61 seconds lead
  // to one second past midnight. In the second the clock jumps to nine o'clock without firing a
  // timer, as a sleeping machine does, and the row has to notice within the next 61 seconds.
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 23, 59) });
  const time = () => rows()[0]?.querySelector('.js-last-message-timestamp')?.textContent;
  show(person(said('Hi')));
  expect(time()).toBe('23:59');

  vi.setSystemTime(later);
  vi.advanceTimersByTime(61_000);
  expect(time()).toBe('04.03.2026');
});

test('a conference takes the place of time and marks, counts its time, and is joined and left without opening the chat', async () => {
  const calls = recordCalls(stage);
  const opened = vi.fn();
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, opened);
  // Only Date is faked, because the clicks below wait on real timers.
  vi.useFakeTimers({ toFake: ['Date'] });
  const row = show(group(sent('Hi')));

  const conference = calls.add('3-team', { created: Date.now() - 3_599_000 });
  // 3,599,000 ms are 59 minutes and 59 seconds, the last value without hours. The details with the
  // time are gone while the conference runs.
  expect([body(), row.querySelector('.js-chat-details')]).toEqual([['Hi', '59:59'], null]);
  vi.advanceTimersByTime(124_000);
  // 3,599 + 124 = 3,723 seconds, or one hour, two minutes and three seconds, so the hours appear.
  channel('conference-channel').trigger('3-team:conference:duration', 3_723_000);
  expect(body()).toContain('01:02:03');

  await page.getByRole('button', { name: 'Join the call' }).click();
  expect(calls.asked).toMatchObject([{ targetID: 'team' }]);
  await calls.join('3-team');
  await page.getByRole('button', { name: 'Hang up' }).click();
  // Both buttons lie inside the row. Had a click gone on to the row, it would have asked for the
  // chat, and opened would hold a call.
  expect([calls.ended, opened.mock.calls]).toEqual([['leave 3-team'], []]);

  // With the conference gone, the sender and the delivery mark come back; both are left out while
  // hasConference is true.
  conference.destroy();
  expect(body()).toEqual(['Me', 'Hi', '(Delivered)']);
});
