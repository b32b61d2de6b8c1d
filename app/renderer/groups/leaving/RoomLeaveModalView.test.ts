/*
 * Drives the leave dialog by mouse and keyboard against a test server, and checks both what is
 * shown and which requests were sent. The tests cover the sole administrator who must name
 * successors, refusals while the dialog is open or closed, the older server's order of requests,
 * and repeated presses. Requests can be held, refused and released, which fixes the moment at
 * which an answer meets the dialog. Some tests start with open(), others go straight to one screen
 * by its render method.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { localStorageManager } from '../../core/storage';
import { onSocket } from '../../records/chats/chats.fixture';
import { button, roomStageEachTest, sees } from '../../testing/roomStage';
import { RoomLeaveModalView } from './RoomLeaveModalView';

const stage = roomStageEachTest();
/**
 * The name matches as a part of the label, so a first name is enough.
 */
const candidate = (name: string) => page.getByRole('option', { name });
const candidates = () => page.getByRole('option').elements();
const isOpen = () => document.querySelector('.room-leave') !== null;
/**
 * One call refuses one request; the next to the same path gets the server's usual answer, and that
 * is what the retries below rely on.
 */
const refuse = (path: string) => stage.server.knobs.answerWith({ path, status: 500 });

/**
 * Only builds the modal. Its removal is registered at once, so a failed test leaves no dialog
 * behind for the next.
 */
function createModal(): RoomLeaveModalView {
  const modal = new RoomLeaveModalView({ model: stage.chat });
  stage.onClose(() => modal.remove());
  return modal;
}

test('a sole admin is warned, chooses by search, and leaves by keyboard after a refusal', async () => {
  appStateManager.updateCurrentChatID(stage.chat.roomID ?? '');
  createModal().open();
  await page.getByText('Got it, do not show again').click();
  await button('Continue').click();
  await expect.element(button('Leave')).toBeDisabled();
  // The key ends in the user's id, so the warning is skipped for this user alone.
  expect(localStorageManager.get(`skip_warnings_leave-group-${stage.idOf('anna')}`)).toBe('true');
  // With nobody chosen, Enter must send nothing; the list of sent bodies at the end would show it.
  await userEvent.keyboard('{Enter}');

  // On a row that keys have led to, Enter chooses it.
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(button('Leave')).toBeEnabled();
  // A second Enter on the same row takes the choice back.
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Leave')).toBeDisabled();
  await candidate('Clara').click();
  await candidate('Вера').click();
  // The search hides rows that are already chosen; the check after "Clear" shows that such a
  // choice outlives the filter.
  await page.getByRole('searchbox').fill('okaf');
  await expect.poll(() => candidates().length).toBe(1);
  await candidate('Ben').click();
  await button('Clear').click();
  await expect.element(candidate('Clara')).toHaveAttribute('aria-selected', 'true');
  // A chosen candidate leaves the room, so her id must be missing from the successors sent below.
  await stage.changeRoom('POST', { delete: [stage.idOf('vera')] });
  await expect.element(candidate('Вера')).not.toBeInTheDocument();

  await refuse('/leave');
  // In the search box the key would pick a hit.
  await userEvent.keyboard('{Enter}{Shift>}{Tab}{/Shift}{Enter}');
  await sees('Something went wrong');
  // After a refusal no mark of a deleted chat may remain in the state.
  expect(appStateManager.state.has('deletedChatID')).toBe(false);
  // Two presses must send one request: of the two bodies below, one is the refused leave and the
  // other is this one.
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.poll(isOpen).toBe(false);
  const body = { newAdminIds: [stage.idOf('clara'), stage.idOf('benjamin')] };
  expect(await stage.bodiesSentTo('/leave')).toEqual([body, body]);

  // The mark is still there when the user is added again.
  appStateManager.updateCurrentChatID('3-other');
  onSocket('UPDATE_CHAT', { roomID: stage.chat.roomID });
  expect(appStateManager.getCurrentChatID()).toBe('3-other');
});

test('a leave that is refused after its dialog was closed says so, leaves the chat open, and can be sent again', async () => {
  appStateManager.updateCurrentChatID(stage.chat.roomID ?? '');
  createModal().renderSelectAdmin();
  await candidate('Ben').click();
  // Holding comes first, so the request is still on its way when the dialog is closed; the refusal
  // arrives with the release.
  await stage.server.knobs.hold('/leave');
  await refuse('/leave');
  await button('Leave').click();
  await button('Close').click();
  expect(isOpen()).toBe(false);
  await stage.server.knobs.release();
  await sees('Something went wrong. What you entered is not lost');
  onSocket('UPDATE_CHAT', { roomID: stage.chat.roomID });
  // An update of the chat after the refusal must not close it.
  expect(appStateManager.getCurrentChatID()).toBe(stage.chat.roomID);
  await button('Try again').click();
  const body = { newAdminIds: [stage.idOf('benjamin')] };
  // The retry comes from outside the closed dialog, yet carries the same successors.
  await expect.poll(() => stage.bodiesSentTo('/leave')).toEqual([body, body]);
});

test('on an older server the roles go first, and the chat only when the leave has worked', async () => {
  runServerVersion('1.10.3');
  const dropped = vi.fn();
  eventBus.on(APP_EVENTS.DELETE_ROOM, dropped);
  // With the server's own message held back, the dropped chat can only come from the answer to the
  // leave.
  await stage.server.knobs.withholdNext('room_deleted');
  createModal().renderSelectAdmin();
  await candidate('Ben').click();
  // The user who leaves is not offered as a successor.
  expect(candidate('Anna Lindgren').query()).toBeNull();

  await refuse('/leave');
  await button('Leave').click();
  await sees('Something went wrong');
  expect(dropped).not.toHaveBeenCalled();
  // The retry goes through both requests again, which is why each path has two bodies.
  await button('Leave').click();
  await expect.poll(() => dropped.mock.calls).toMatchObject([[{ roomID: stage.chat.roomID }]]);
  const roles = { update: [{ id: stage.idOf('benjamin'), status: 2 }], disableSocketNotifications: true };
  expect(await stage.bodiesSentTo(`/room/${stage.server.roomId}`)).toEqual([roles, roles]);
  // This server gets the successors in the update of the roles, so the leave itself has no body.
  expect(await stage.bodiesSentTo('/leave')).toEqual([undefined, undefined]);
});

test('a page of candidates that failed is asked for again', async () => {
  // A hundred entries stand for a full page, after which a second is asked for. The tags in the
  // names must come out as text for the rows to be found.
  const list = Array.from({ length: 100 }, (_, index) => ({ _id: `u${index}`, name: `<i>${index}</i>` }));
  await stage.server.knobs.answerWith({ path: '/users', body: { code: 1, data: { list } } });
  // Answers to one path are used in order: the first page succeeds, the second fails.
  await refuse('/users');
  createModal().renderSelectAdmin();
  await expect.element(candidate('<i>0</i>')).toBeVisible();
  (candidate('<i>0</i>').element() as HTMLElement).focus();
  // Moving to the last row is what asks for the next page.
  await userEvent.keyboard('{End}');
  await button('Try again').click();
  const pages = async () => (await stage.server.requests('/users')).map(({ search }) => search.match(/page=(\d)/)?.[1]);
  // The retry repeats page 2 alone; page 1 is not loaded again.
  await expect.poll(pages).toEqual(['1', '2', '2']);
  await expect.element(button('Try again')).not.toBeInTheDocument();
});

test("is worded by its own chat, and one's own leave brings no offer to delete", async () => {
  stage.chat.set({ isReadOnly: 1 });
  await stage.server.knobs.hold('/leave');
  createModal().renderUsual();
  await sees('Are you sure you want to leave the channel?');
  await button('Leave').click();
  // A count of one would be a reason to offer the deletion, but not while the user's own leave is
  // still running.
  onSocket('UPDATE_CHAT', { roomID: stage.chat.roomID, usersCount: 1 });
  expect([isOpen(), button('Delete').query()]).toEqual([true, null]);
  await stage.server.knobs.release();
});

test('is worked out anew when the other administrator has gone meanwhile', async () => {
  // The modal starts with the plain question; findVariant names the screen to turn to when the
  // leave is refused.
  const modal = new RoomLeaveModalView({ model: stage.chat, findVariant: async () => 'render' });
  stage.onClose(() => modal.remove());
  modal.renderUsual();
  await refuse('/leave');
  await button('Leave').click();
  await expect.element(page.getByRole('dialog', { name: /^You are the only administrator/ })).toBeVisible();
  // The first refusal leads to the warning for a sole administrator, so it is not shown as an
  // error as well.
  expect(page.getByRole('alert').query()).toBeNull();
  await button('Continue').click();
  await candidate('Ben').click();
  await refuse('/leave');
  await button('Leave').click();
  // This time successors were sent, so the refusal is shown as an error and the choice stays for
  // the next press.
  await expect.element(page.getByRole('alert')).toHaveTextContent('Something went wrong');
  await button('Leave').click();
  await expect.poll(isOpen).toBe(false);
});

test('a question that waits for its successors leaves no second press to the refused one', async () => {
  const findVariant = vi.fn(async () => 'renderSelectAdmin' as const);
  const modal = new RoomLeaveModalView({ model: stage.chat, findVariant });
  stage.onClose(() => modal.remove());
  modal.renderUsual();
  // Keeps the candidates from arriving, so the plain question is still on screen after findVariant
  // has answered.
  await stage.server.knobs.hold('/users');
  await refuse('/leave');
  await button('Leave').click();
  await expect.poll(() => findVariant.mock.results).toHaveLength(1);
  // This press falls into the wait and must send nothing: only the refused leave and the one with
  // a successor are counted below.
  await button('Leave').click();
  await stage.server.knobs.release();
  await candidate('Ben').click();
  await button('Leave').click();
  await expect.poll(isOpen).toBe(false);
  expect(await stage.bodiesSentTo('/leave')).toEqual([undefined, { newAdminIds: [stage.idOf('benjamin')] }]);
});

test('a leave that was closed and refused for want of a successor asks for one when it is sent again', async () => {
  const asked = vi.fn();
  eventBus.on(APP_EVENTS.OPEN_LEAVE_GROUP, asked);
  const modal = new RoomLeaveModalView({ model: stage.chat, findVariant: async () => 'render' });
  modal.renderUsual();
  await stage.server.knobs.hold('/leave');
  await button('Leave').click();
  await button('Close').click();
  // No refusal is prepared here: the test server itself turns down the leave without a successor.
  await stage.server.knobs.release();
  await button('Try again').click();
  // The retry asks for the leave dialog to be opened for this chat instead of repeating a request
  // that would fail again.
  await expect.poll(() => asked.mock.calls).toEqual([[stage.chat]]);
  expect(await stage.bodiesSentTo('/leave')).toHaveLength(1);
});

test('"Continue" waits for the successors once, however often it is pressed', async () => {
  createModal().open();
  await stage.server.knobs.hold('/users');
  await button('Continue').click();
  // The busy mark shows that the first press is waiting, so the click and the Enter that follow
  // fall into that wait.
  await expect.element(button('Continue')).toHaveAttribute('aria-busy', 'true');
  await button('Continue').click();
  await userEvent.keyboard('{Enter}');
  await stage.server.knobs.release();
  await expect.element(candidate('Ben')).toBeVisible();
  // Three presses, one request for the candidates.
  expect(await stage.server.requests('/users')).toHaveLength(1);
});

test('offers to delete the group when everybody else has gone', async () => {
  createModal().open();
  // Removes every account but the first, the user's own, while the dialog is open, so it has to
  // change its offer by itself.
  await stage.changeRoom('POST', { delete: stage.server.accounts.slice(1).map(({ id }) => id) });
  await button('Delete').click();
  // Checked without polling: the dialog closes with the press and does not wait for the server.
  expect(isOpen()).toBe(false);
  const requests = async () => stage.server.requests(`/room/${stage.server.roomId}`);
  await expect.poll(requests).toMatchObject([{ method: 'DELETE', status: 200 }]);
});
