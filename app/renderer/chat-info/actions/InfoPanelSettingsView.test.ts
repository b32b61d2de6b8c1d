import { page } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { USER_TYPES } from '../../core/consts';
import { router } from '../../core/navigation';
import { type ChatAttributes, ChatModel } from '../../records/chats';
import { groupEntry, privateEntry } from '../../records/chats/chats.fixture';
import { button, roomStageEachTest, sees } from '../../testing/roomStage';
import { setOnline } from '../../testing/sendingStage';
import { InfoPanelSettingsView } from './InfoPanelSettingsView';
import { offeredActions } from './offeredActions';

const stage = roomStageEachTest();
const showList = (model = stage.chat, options = {}) => stage.show(new InfoPanelSettingsView({ model, ...options }));

function demoteAnna() {
  const update = [
    { id: stage.idOf('benjamin'), status: 2 },
    { id: stage.idOf('anna'), status: 0 },
  ];
  return stage.changeRoom('POST', { update });
}

test('offers what the kind of chat, the role and the kind of user allow', () => {
  const titles = (entry: ChatAttributes) =>
    offeredActions(new ChatModel(entry))
      .flatMap(({ title, isHidden }) => (isHidden ? [] : title))
      .join(', ');
  const admin = { userStatus: 2, link: { byApproveAccess: 1 } };
  const cases: [ChatAttributes, string][] = [
    [groupEntry('a'), 'Participants, Leave group'],
    [groupEntry('b', {}, admin), 'Participants, Requests, group settings, Leave group, Delete group'],
    [
      groupEntry('c', { isReadOnly: 1 }, { userStatus: 3, usersCount: 1 }),
      'Participants, channel settings, Delete channel',
    ],
    [privateEntry('ben'), 'Shared groups, Share contact'],
    [privateEntry('ben', { lastMessage: {} }), 'Shared groups, Share contact, Delete'],
    [{ chatType: 4 }, 'Clear'],
  ];
  expect(cases.map(([entry]) => titles(entry))).toEqual(cases.map(([, expected]) => expected));

  vi.spyOn(loginUserManager, 'getUserType').mockReturnValue(USER_TYPES.EXTERNAL);
  expect(titles(groupEntry('d', {}, admin))).toBe('Participants, Requests');
});

test('follows the link, the requests, the kind of room and the own role', async () => {
  showList();
  await stage.changeRoom('PUT', { link: { create: { byApproveAccess: 1 } }, readOnly: 1 });
  await expect.element(button('Requests 0')).toBeVisible();
  await expect.element(button('Leave channel')).toBeVisible();
  expect(await stage.server.requests('/count')).toHaveLength(1);
  await stage.server.knobs.requestAs(stage.idOf('liam'), `POST /room/${stage.server.roomId}/request`);
  await button('Requests 1').click();

  await button('Delete channel').click();
  await demoteAnna();
  await expect.poll(() => document.querySelectorAll('.info-panel-settings__item, .popup').length).toBe(2);
});

test('requests that came during an outage are counted once the chat is fetched again', async () => {
  const before = { ...stage.chat.attributes };
  await stage.changeRoom('PUT', { link: { create: { byApproveAccess: 1 } } });
  await stage.server.knobs.requestAs(stage.idOf('liam'), `POST /room/${stage.server.roomId}/request`);
  const chat = new ChatModel(before);
  showList(chat);
  await chat.fetch();
  await expect.element(button('Requests 1')).toBeVisible();
});

test('the settings go when the admin is demoted, and say that nothing was saved', async () => {
  showList();
  await button('group settings').click();
  const name = page.getByRole('dialog').getByRole('textbox').first();
  await expect.element(name).toHaveValue('Weekly sync');
  await name.fill('Monday sync');
  await demoteAnna();
  await expect.element(button('Delete group')).not.toBeInTheDocument();
  await expect.element(name).not.toBeInTheDocument();
  await sees('Your changes were not saved.');
  await button('Close').click();
});

test('deletes nothing offline, and a group that the server keeps stays', async () => {
  const destroyed = vi.fn();
  stage.chat.on('destroy', destroyed);
  showList();
  await stage.server.knobs.answerWith({ method: 'DELETE', path: `/room/${stage.server.roomId}`, status: 500 });
  await button('Delete group').click();
  await button('Delete').click();
  await sees('API error');
  expect(destroyed).not.toHaveBeenCalled();
  await button('Close').click();

  const leaves = vi.fn();
  eventBus.on(APP_EVENTS.OPEN_LEAVE_GROUP, leaves);
  setOnline(false);
  for (const name of ['Leave group', 'Delete group']) await button(name).click();
  expect([leaves.mock.calls, document.querySelector('.popup')]).toEqual([[], null]);
});

test('from another section, sharing a contact waits for the chats page', async () => {
  const chats = channel('chats-channel');
  const shared = vi.fn();
  chats.on(APP_EVENTS.CONTACT_SHARE_START, shared);
  vi.spyOn(router, 'navigate').mockImplementation(() => router);
  const ben = new ChatModel(privateEntry('ben'));
  const showDetailsWrapper = vi.fn();
  showList(ben, { isUserProfile: true, showDetailsWrapper });
  await button('Shared groups').click();
  await button('Share contact').click();
  expect([shared.mock.calls, showDetailsWrapper.mock.calls]).toEqual([[], []]);
  // Without an open chat that page would never be ready.
  expect(appStateManager.getCurrentChatID()).toBe(ben.roomID);
  chats.trigger(APP_EVENTS.CHATS_READY).trigger(APP_EVENTS.CHATS_READY);
  expect(shared.mock.calls).toEqual([[ben]]);
});
