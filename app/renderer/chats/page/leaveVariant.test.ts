/*
 * Checks which form of the leave dialog is chosen from the user's standing in a group. With server
 * version 1.11.0 the counts answered by the server decide, with 1.9.0 the member collection of the
 * chat, so the tests sign in and set the version before they ask.
 */
import Backbone from 'backbone';
import { expect, test } from 'vitest';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { localStorageManager } from '../../core/storage';
import { ChatModel } from '../../records/chats';
import { groupEntry, ownId } from '../../records/chats/chats.fixture';
import { stageWithServerEachTest } from '../../testing';
import { leaveVariant } from './leaveVariant';

const stage = stageWithServerEachTest();

test("the server's counts decide how the leave dialog opens", async () => {
  await stage.signIn();
  runServerVersion('1.11.0');
  const ask = async (data: object, status = 200, isOpen?: boolean) => {
    await stage.server.knobs.answerWith({ path: `/room/team/user/${ownId()}`, status, body: { code: 1, data } });
    return leaveVariant(new ChatModel(groupEntry('team')), isOpen);
  };
  const soleAdmin = { isAdmin: true, adminCount: 1, internalUsersCount: 5 };

  expect(await ask(soleAdmin)).toBe('render');
  expect(await ask({ ...soleAdmin, internalUsersCount: 1 })).toBe('renderDeleteRoom');
  expect(await ask({ ...soleAdmin, adminCount: 2 })).toBe('renderUsual');
  expect(await ask({ ...soleAdmin, isAdmin: false })).toBe('renderUsual');
  // A 500 resolves to an empty standing, whose isSoleAdmin is undefined. A dialog yet to open
  // falls back to the usual form, one that is open gets no answer.
  expect(await ask(soleAdmin, 500)).toBe('renderUsual');
  expect(await ask(soleAdmin, 500, true), 'which would leave the group without an admin').toBeUndefined();
  localStorageManager.set(`skip_warnings_leave-group-${ownId()}`, 'true');
  expect(await ask(soleAdmin)).toBe('renderSelectAdmin');
});

test('with an older server the loaded members decide', async () => {
  await stage.signIn();
  runServerVersion('1.9.0');
  const among = (other: object) => {
    const chat = new ChatModel(groupEntry('team', {}, { userStatus: 3 }));
    // The user's own entry is filtered out, so `other` alone decides: type 4 is no insider, and
    // status 2 counts as an admin where 0 does not.
    const members = [{ id: ownId(), status: 3, type: 1 }, other];
    return leaveVariant(
      Object.assign(chat, { chatUsers: Object.assign(new Backbone.Collection(members), { release() {} }) }),
    );
  };

  expect(await among({ id: 'guest', status: 0, type: 4 })).toBe('renderDeleteRoom');
  expect(await among({ id: 'ben', status: 0, type: 1 })).toBe('render');
  expect(await among({ id: 'ben', status: 2, type: 1 })).toBe('renderUsual');
});

test('with an older server nobody is offered to delete a group whose members are not loaded', async () => {
  await stage.signIn();
  runServerVersion('1.9.0');
  const { roomId, knobs } = stage.server;
  const leave = () => leaveVariant(new ChatModel(groupEntry(roomId, {}, { userStatus: 3, usersCount: 12 })));

  expect(await leave()).toBe('render');
  // The chat claims 12 users, more than are loaded, so the full list is fetched; when that fails,
  // the standing stays empty.
  await knobs.answerWith({ path: `/room/${roomId}/users`, status: 500 });
  expect(await leave()).toBe('renderUsual');
});
