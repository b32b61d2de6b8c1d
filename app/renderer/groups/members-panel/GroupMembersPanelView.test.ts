/*
 * Exercises the members panel in a browser page against a staged room and server. Room changes are
 * made through the stage or on the chat model, and the tests then wait for the panel to follow, so
 * the way from update to screen is covered as a whole. The last test puts a spy in place of the
 * socket's emit and checks the exact order of subscription messages.
 */
import { page } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { toggleChatInfoPanel } from '../../records/chats';
import { onSocket } from '../../records/chats/chats.fixture';
import { AccessRequestCountModel, subscribeToUserUpdates } from '../../records/rooms';
import { closeAlert } from '../../testing';
import { button, menuItem, roomStageEachTest, sees } from '../../testing/roomStage';
import { GroupMembersPanelView } from './GroupMembersPanelView';

const stage = roomStageEachTest();
const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });
const names = () => [...stage.page.querySelectorAll('.js-user-name')].map(({ textContent }) => textContent);

function showPanel(): GroupMembersPanelView {
  const accessRequestsCount = new AccessRequestCountModel({ roomID: stage.chat.roomID ?? '', count: 2 });
  const panel = new GroupMembersPanelView({ model: stage.chat, accessRequestsCount });
  panel.$el.css({ width: 340, height: 680 });
  return stage.show(panel);
}

async function choose(name: string, item: string): Promise<void> {
  await row(name).click();
  await menuItem(item).click();
}

test('follows the room in place: members, count, link and rights', async () => {
  // The first load of members fails, which brings up the retry button. The retry succeeds, as the
  // prepared answer serves one request.
  await stage.server.knobs.answerWith({ path: '/users', status: 500 });
  showPanel();
  await button('Try again').click();
  await expect.poll(() => names().slice(0, 2)).toEqual(['(Me) Anna Lindgren', 'Ben Okafor']);
  // Kept to prove below that the promotion updates this very element instead of drawing a new row.
  const bensRow = row('Ben').element();

  await stage.changeRoom('POST', {
    new: [{ id: stage.idOf('liam') }],
    update: [{ id: stage.idOf('benjamin'), status: 2 }],
  });
  await sees('13 participants');
  await expect.element(row('Ben').getByRole('img', { name: 'Administrator' })).toBeVisible();
  expect(row('Ben').element()).toBe(bensRow);
  await page.getByRole('searchbox').fill('LIAM');
  await expect.poll(names).toEqual(['Liam Hartley-Reyes']);
  // As a regular expression this would be a syntax error; it has to be searched as plain text.
  await page.getByRole('searchbox').fill('(.*');
  await sees('Nothing found');

  await stage.changeRoom('PUT', { link: { create: { byApproveAccess: 1 } } });
  // The warning expected below speaks of join requests, so wait until the model knows that
  // approval is on.
  await expect.poll(() => stage.chat.isWaitingRoomAvailable()).toBe(true);
  await page.getByText('/#join/').click();
  await menuItem('Remove link').click();
  await sees('If you remove the link, all requests to join the group via link will be rejected');
  await button('OK').click();
  await expect.element(page.getByText('/#join/')).not.toBeInTheDocument();
  await expect.element(button('Add participants')).toBeVisible();
  // Status 0 takes away the viewer's own admin rights, and the button with them.
  await stage.changeRoom('POST', { update: [{ id: stage.idOf('anna'), status: 0 }] });
  await expect.element(button('Add participants')).not.toBeInTheDocument();
});

test.each([
  [280, false],
  [420, true],
])('a panel of %i px shows a name whole, and a workplace beside it: %s', async (width, hasPlace) => {
  showPanel().$el.css({ width });
  await expect.element(row('(Me)')).toBeVisible();
  const [name, place] = row('(Me)').element().querySelectorAll('.js-user-name, .js-user-place') as Iterable<Element>;
  const bottomOf = (part?: Element) => Math.round(part?.getBoundingClientRect().bottom ?? 0);
  expect(name?.scrollWidth).toBe(name?.clientWidth);
  // The place stands beside the name if its bottom edge is no lower; at 280 px it wraps below.
  expect(bottomOf(place) <= bottomOf(name)).toBe(hasPlace);
});

test('a link that went and calls that got speakers during an outage show once the chat is fetched again', async () => {
  // Ben is a speaker from the start, but no badge shows until the room supports conferences.
  await stage.changeRoom('POST', { update: [{ id: stage.idOf('benjamin'), status: 4 }] });
  showPanel();
  await expect.element(row('Ben')).toBeVisible();
  await expect.element(page.getByText('/#join/')).toBeVisible();
  const speaker = row('Ben').getByRole('img', { name: 'Speaker' });
  expect(speaker.query()).toBeNull();

  const room = { ...stage.chat.get('room'), link: null, supportedCallTypes: ['conference'] };
  // Goes through parse as a fetched chat would, with no room event for the link or the call types.
  stage.chat.set(stage.chat.parse({ ...stage.chat.attributes, link: null, room }));
  await expect.element(speaker).toBeVisible();
  await expect.element(page.getByText('/#join/')).not.toBeInTheDocument();
});

test('gives roles and removes, says how each ended, and changes nothing on a refusal', async () => {
  showPanel();
  await stage.server.knobs.answerWith({ path: `/room/${stage.server.roomId}`, status: 500 });
  await choose('Ben', 'Give admin permissions');
  await sees('Try again later');
  closeAlert();
  await choose('Ben', 'Give admin permissions');
  await sees('group administrator rights have been granted to the user Ben Okafor');
  closeAlert();

  await choose('Clara', 'Remove');
  await button('Yes').click();
  await sees('User Clara Mendes has been removed');
  await expect.element(row('Clara')).not.toBeInTheDocument();
});

test("subscribes while in sight, after a reconnect, and renews another panel's subscription", () => {
  const emit = vi.spyOn(socketIOManager, 'emit').mockImplementation(() => {});
  // Splicing empties the record, so each check sees only what was sent since the last one. A
  // payload without a room id reads as 'none'.
  const sent = () => emit.mock.calls.splice(0).map(([, payload]) => (payload as { roomID?: string }).roomID ?? 'none');
  const own = stage.chat.roomID;
  toggleChatInfoPanel(false);
  const panel = showPanel().render();
  const endOther = subscribeToUserUpdates('3-call');
  expect(sent()).toEqual([own, '3-call']);

  toggleChatInfoPanel(true);
  onSocket('SOCKET_RECONNECT');
  // Closing sends 'none' and then '3-call' again, since ending one subscription renews the one
  // that remains. The reconnect sends '3-call' once more.
  expect(sent()).toEqual(['none', '3-call', '3-call']);
  toggleChatInfoPanel(false);
  endOther();
  panel.remove();
  onSocket('SOCKET_RECONNECT');
  // Reopening sends the own room; ending the other sends 'none' and renews the own one; removal
  // sends 'none'. With nothing left, the reconnect adds nothing.
  expect(sent()).toEqual([own, 'none', own, 'none']);

  // With this server version the panel sends no subscription messages at all.
  runServerVersion('1.8.9');
  showPanel().remove();
  expect(sent()).toEqual([]);
});
