/*
 * Checks what service rows say, how they look and where their clicks lead. The rows are made by
 * `announce`, which renders a real view on the test page and books its cleanup. Results are read
 * from the DOM, from the event bus and from the dialogs that open, so the view's internals stay
 * free to change.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { person, serviceAt } from '../../records/messages/messages.fixture';
import { hearDialogs, stageWithServerEachTest } from '../../testing';
import { chatWith, Rows } from '../messages.fixture';

const stage = stageWithServerEachTest();
/**
 * Inserted as markup this would create an `img` element; as text it stays readable. The table
 * below expects the literal text and no `img`.
 */
const HOSTILE = '<img src=x onerror=alert(1)>';

beforeEach(async () => {
  await stage.signIn();
  runServerVersion('1.11.0');
});

function announce(event: object): HTMLElement {
  // `event` is spread last and replaces whole fields: a case that gives its own `userFrom` loses
  // the id and name of `person('ben')`.
  const view = new Rows(stage.page).announce(serviceAt(0, { userFrom: person('ben'), text: 'Weekly', ...event }));
  // `Rows` does not keep announced views, so the view and its model are disposed of here when the
  // stage closes.
  stage.onClose(() => view.remove().model.release());
  return view.el;
}

const call = (status: number, typeDirection: number) => ({ actionType: 9, userFrom: { status, typeDirection } });

// The columns are the event, a part of its text, the state class and whether an icon is drawn.
// Call times are in milliseconds, so 0 to 65,000 reads "1 min 5 sec", while the limit of 3600 is
// in seconds and reads "1 h".
test.each<[object, string, string, boolean]>([
  [{ actionType: 1, text: HOSTILE }, `Name of ben created the group "${HOSTILE}"`, '', false],
  [{ actionType: 2, userFrom: { name: HOSTILE } }, `${HOSTILE} left the group`, '', false],
  [{ ...call(5, 2), beginTime: 0, endTime: 65_000 }, 'Outgoing call – 1 min 5 sec', '', true],
  [call(4, 1), 'Missed call', 'message--service-missing', true],
  [{ actionType: 14 }, 'The meeting has started', 'message--service-action', true],
  [{ actionType: 10, maxConferenceDuration: 3600 }, '1 h', '', true],
  [{ actionType: 16 }, 'This message is not supported in your version of the app', 'message--not-supported', false],
  [{ actionType: 8, userFrom: { status: 1 }, message: HOSTILE }, 'Failed to load message', 'message--not-valid', true],
])('%j reads "%s"', (event, text, state, hasIcon) => {
  const row = announce(event).querySelector('.message--service') as HTMLElement;
  expect(row.textContent).toContain(text);
  // The state class is expected as the third class of the row, so a change of the class order in
  // the template breaks this check. A row without a state has no third class and compares as an
  // empty string.
  expect([row.classList[2] ?? '', Boolean(row.querySelector('svg')), row.querySelector('img')]).toEqual([
    state,
    hasIcon,
    null,
  ]);
});

// Of several pinned messages the first that is not deleted is the target. Where none is left, the
// click must send nothing.
test.each<[object, string[]]>([
  [{ actionType: 21, messages: [{ id: 'gone', deleted: 1 }, { id: 'second' }] }, ['second']],
  [{ actionType: 21, messages: [{ id: 'gone', deleted: 1 }] }, []],
  [{ actionType: 22, message: { _id: 'one', type: 1, message: 'Hi' } }, ['one']],
  [{ actionType: 22, message: { _id: 'one', type: 1, message: 'Hi', isDeleted: true } }, []],
])('the pin notice %j leads to %j', (event, targets) => {
  const reached: unknown[] = [];
  eventBus.on(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, ({ messageId }) => reached.push(messageId));
  announce(event).querySelector<HTMLElement>('.message')?.click();
  expect(reached).toEqual(targets);
});

test('a row follows the renaming of whom it names', () => {
  const row = announce({ actionType: 2 });
  // Only the event is sent, and the row is not announced again, so the element already on the page
  // has to change.
  channel('socket-channel').trigger(APP_EVENTS.USER_DATA_CHANGE, { _id: 'ben', user: { name: 'Benjamin' } });
  expect(row.textContent).toContain('Benjamin left the group');
});

test('a notice of a request leads to its chat: the listed one, a fetched one, or else says why not', async () => {
  const [opened, alerted, told] = [vi.fn(), vi.fn(), vi.fn()];
  const listed = chatWith();
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat) => opened(chat.get('roomID')));
  // The reply is itself a function that looks up a chat by id. It knows just the listed one, so
  // the other ids have to be asked of the server.
  channel('chats-channel').reply(
    APP_EVENTS.IS_CHAT_DOWNLOADED,
    () => (id: string) => (id === '3-weekly' ? listed : null),
  );
  // The channel outlives the test, so the reply is withdrawn lest later tests receive it.
  stage.onClose(() => channel('chats-channel').stopReplying(APP_EVENTS.IS_CHAT_DOWNLOADED));
  hearDialogs(({ title }) => alerted(title));
  eventBus.on(APP_EVENTS.CONFERENCE_UPDATE, told);
  const goTo = (chatId: string) => announce({ actionType: 19, chatId }).querySelector('button')?.click();

  goTo('3-weekly');
  // The listed chat opens within the click itself, without polling and without a conference
  // update. The fetched one below arrives later and brings exactly one update.
  expect([opened.mock.calls, told.mock.calls]).toEqual([[['3-weekly']], []]);
  goTo(`3-${stage.server.roomId}`);
  await expect.poll(() => opened.mock.lastCall).toEqual([`3-${stage.server.roomId}`]);
  expect(told).toHaveBeenCalledOnce();
  goTo('3-ffffffffffffffffffffffff');
  // Waiting for the alert comes first. Counting the openings straight after the click would pass
  // before the request had a chance to fail.
  await expect.poll(() => alerted.mock.calls).toEqual([['There is no access to the chat']]);
  expect(opened).toHaveBeenCalledTimes(2);
});
