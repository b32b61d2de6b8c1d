/*
 * Drives the people picker in a real browser page against a stage server whose answers can be
 * replaced, refused or dropped. showPicker mounts the view with a selection that the test owns,
 * and the tests then act through clicks, keys or the picker's own methods. They judge by the
 * visible rows and by that selection. A spoiled answer has to be set up before the action that
 * sends its request.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { type UserModel, UsersCollection } from '../../records/users';
import { modalStageEachTest, press, sees } from '../testing/modalStage';
import { UsersListView } from './UsersListView';

const { stage } = modalStageEachTest();
const rows = () => document.querySelectorAll('.person-row').length;

/**
 * The options are spread last, so a test can override the defaults. The selection is released when
 * the stage closes, and the list gets a fixed height of 400 pixels so that it has something to
 * scroll.
 */
function showPicker(options: object = {}) {
  const selectedUsers = new UsersCollection();
  const room = { chatId: stage.server.roomId, chatType: 3 };
  const handleUserUnselected = (user: unknown) => selectedUsers.remove(user as UserModel);
  const picker = stage.show(new UsersListView({ room, selectedUsers, handleUserUnselected, ...options }));
  stage.onClose(() => selectedUsers.release());
  return { picker, selectedUsers, scroller: picker.$('.people-list').height(400)[0] as HTMLElement };
}

test('asks for a failed page again, and keeps only the rows in sight', async () => {
  // The total is one more than this page holds: 50 of 51 people leaves a second page to ask for.
  const list = Array.from({ length: 50 }, (_, index) => ({ _id: `user${index}`, name: `User ${index}` }));
  await stage.server.knobs.answerWith({ path: '/user/list/1', body: { code: 1, data: { list, total: 51 } } });
  await stage.server.knobs.answerWith({ path: '/user/list/2', status: 500 });
  const last = { list: [{ _id: 'last', name: '<i>Last</i>' }], total: 51 };
  await stage.server.knobs.answerWith({ path: '/user/list/2', body: { code: 1, data: last } });
  const { scroller } = showPicker();
  await sees('User 0');
  // All 50 people have come by now, so fewer than 25 rows shows that the list draws only a part of
  // them.
  expect(rows()).toBeLessThan(25);
  scroller.scrollTop = scroller.scrollHeight;
  await press('Try again');
  // The tags must appear as plain text, which shows that a name is not rendered as markup.
  await sees('<i>Last</i>');
  // With 51 of 51 people loaded the list is complete, so a third page must not be requested.
  expect(await stage.server.requests('/user/list/3')).toEqual([]);
});

test('a role chosen among the hits shows in the whole list, and goes with the pick', async () => {
  const ben = stage.server.accounts[1];
  const { picker, selectedUsers } = showPicker();
  const benRow = page.getByRole('listitem').filter({ hasText: ben.name });
  picker.handleSearch('nobody at all');
  await sees('Nothing found');
  picker.handleSearch(ben.name);
  await benRow.hover();
  await press('Give admin permissions');
  picker.handleSearch();
  await expect.element(benRow.getByRole('button', { name: 'Revoke admin permissions' })).toBeVisible();
  await benRow.getByText(ben.name).click();
  await benRow.getByText(ben.name).click();
  // The first click took the pick away and the second made it anew. Status 0 shows that the admin
  // role did not survive this.
  expect(selectedUsers.map(({ id, attributes }) => [id, attributes.status])).toEqual([[ben.id, 0]]);
});

test('after a click on a hit the next name can be typed at once', async () => {
  const [, ben, vera] = stage.server.accounts;
  const { picker, selectedUsers } = showPicker();
  const search = stage.show(picker.createSearch());
  await userEvent.click(search.el);
  await userEvent.keyboard(`${ben.name}{Enter}`);
  await expect.poll(() => selectedUsers.pluck('name')).toEqual([ben.name]);
  // Who is picked already is not taken out by a name, but by a click.
  await userEvent.keyboard(`{ArrowRight} {Enter}`);
  await page.getByRole('listitem').getByText(ben.name).click();
  await userEvent.keyboard(`${vera.name}{Enter}`);
  // Vera alone proves the step before, too: had the second Enter taken Ben out, the click would
  // have picked him again and both names would be here.
  await expect.poll(() => selectedUsers.pluck('name')).toEqual([vera.name]);
});

// A dropped request has to recover without help, so its last function does nothing; a refused one
// needs the button.
test.each<[string, () => unknown, () => unknown]>([
  ['is lost', () => stage.server.knobs.dropRequest({ path: '/search' }), () => {}],
  ['is refused', () => stage.server.knobs.answerWith({ path: '/search', status: 500 }), () => press('Try again')],
])('Enter picks also when the first answer %s', async (_case, spoil, tryAgain) => {
  const [, ben] = stage.server.accounts;
  const { picker, selectedUsers } = showPicker();
  const search = stage.show(picker.createSearch());
  await spoil();
  await userEvent.click(search.el);
  await userEvent.keyboard(`${ben.name}{Enter}`);
  await tryAgain();
  // Enter was pressed once, before any usable answer, so the picker has to remember it until the
  // hits arrive.
  await expect.poll(() => selectedUsers.pluck('name')).toEqual([ben.name]);
});

test("picks a room's members by itself, except the user and whoever was unpicked", async () => {
  const ben = stage.server.accounts[1];
  const { picker, selectedUsers } = showPicker({ isGroupUsersList: true, isSelectAllByDefault: true });
  await expect.poll(() => selectedUsers.length).toBe(11);
  // The name's tooltip may show beside it, when the pointer rests there from before.
  await page.getByRole('listitem').getByText(ben.name).click();
  picker.handleSearch(ben.name);
  await expect.poll(rows).toBe(1);
  // The search lists Ben again, and picking by default must not bring him back.
  expect(selectedUsers.has(ben.id)).toBe(false);
  picker.selectAll();
  await expect.element(page.getByRole('checkbox')).toBeChecked();
});
