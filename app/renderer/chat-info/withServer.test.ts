/*
 * Drives the chat information panel and its list of shared chats in a browser, signed in to a test
 * server. Each test arranges the server's answers first (`hold`, `refuse`, `answerWith`), then
 * selects a chat or shows the list, and then polls the page, the bus or the requests that the
 * server has recorded. An answer has to be arranged before the action that asks for it. Whatever a
 * test creates is handed to `stage.onClose` on the spot, so cleanup stands beside creation.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { keepKeyboard } from '../components/focus';
import { APP_EVENTS, channel } from '../core/bus';
import { untyped } from '../core/bus/raise.fixture';
import { router } from '../core/navigation';
import { ChatModel } from '../records/chats';
import { groupEntry, onBus, privateEntry } from '../records/chats/chats.fixture';
import { stageWithServerEachTest, visibleLines } from '../testing';
import { mountPanel, selectChat } from './panel.fixture';
import { InfoPanelSharedChatsView } from './shared-chats/InfoPanelSharedChatsView';

const stage = stageWithServerEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
/**
 * Uses the id of an account that the test server knows, read at the call because the stage has a
 * server for each test.
 */
const ben = () => privateEntry(stage.server.accounts[1].id, {}, { name: 'Ben' });
const refuse = (path: string) => stage.server.knobs.answerWith({ path, status: 500 });

/**
 * Goes through the untyped channel so that one helper takes any event name. The spy's `mock.calls`
 * then holds one argument list per event, and a test may also give the spy something to do.
 */
function hear(name: string) {
  const heard = vi.fn();
  untyped(channel('chats-channel')).on(name, heard);
  return heard;
}

beforeEach(async () => {
  // Several checks below depend on what is visible or how far a list is scrolled, so the window
  // has a fixed size.
  await page.viewport(1200, 700);
  await stage.signIn();
});

describe('the panel', () => {
  let panelElement: HTMLElement;
  // Runs after the outer `beforeEach`, so the session exists by the time the panel is mounted.
  beforeEach(() => {
    const { panel } = mountPanel(stage.page);
    panelElement = panel.el;
    stage.onClose(() => panel.remove());
  });

  test("is drawn before a person's detail comes, and also when it fails", async () => {
    selectChat(groupEntry('team'));
    await refuse(`/user/detail/${ben().chatId}`);
    // Awaited so that the lines are read after the refusal, not before it.
    await selectChat(ben()).getUserDetail();
    expect(visibleLines(panelElement).slice(0, 2)).toEqual(['Information', 'Ben']);

    // Another chat in between, so that the second half starts from a panel that shows somebody
    // else.
    selectChat(groupEntry('team'));
    await stage.server.knobs.hold(`/user/detail/${ben().chatId}`);
    selectChat(ben());
    // Read in the same turn as the selection and with the answer held back, so these lines can
    // come only from the chat's own entry. `benjamin` is part of the detail and appears after the
    // release.
    expect(visibleLines(panelElement).slice(0, 4)).toEqual([
      'Information',
      'Ben',
      'never been seen',
      'Show notifications',
    ]);
    await stage.server.knobs.release();
    await sees('benjamin');
  });

  test('tells what a person has written about themselves in an outage, though the first answer is lost', async () => {
    const [, { id }] = stage.server.accounts;
    selectChat(ben());
    await sees('benjamin');
    await stage.server.knobs.requestAs(id, 'POST /user/profile', { description: 'Back on Monday' });
    // An arranged answer serves one request. The first try after the reconnect gets the 502, and
    // the new text can appear only if the panel asks once more.
    await stage.server.knobs.answerWith({ path: `/user/detail/${id}`, status: 502 });
    channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
    await sees('Back on Monday');
  });

  test('lists the details by keyboard, follows their changes, and leads to the manager', async () => {
    const profileWishes = hear(APP_EVENTS.MANAGER_PROFILE_POPUP);
    const chat = selectChat(ben());
    await expect.element(button('User info')).toBeVisible();
    (button('User info').element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
    await expect.element(button('Back')).toHaveFocus();

    // The value contains markup on purpose: `getByText` finds the tags as plain characters only if
    // the panel draws the value as text.
    const user = { attributes: [{ name: 'Desk', value: '<b>7</b>' }], manager: { _id: 'priya', name: 'Priya' } };
    chat.handleUserDataChange({ _id: chat.get('chatId'), user });
    await sees('<b>7</b>');
    await button('Priya').click();
    expect(profileWishes.mock.calls).toEqual([['priya']]);
    (button('Back').element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
    await expect.element(button('User info')).toHaveFocus();

    stage.onClose(keepKeyboard());
    await button('User info').click();
    await expect.element(button('Back')).toHaveFocus();
    // Only the press has led there.
    await userEvent.keyboard('{Enter} ');
    await expect.element(button('Back')).toHaveFocus();
  });

  test('leads a manager to the own chat', async () => {
    // The router is kept from really navigating, which would take the page away from the test.
    const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => router);
    stage.onClose(() => navigate.mockRestore());
    const selections = hear(APP_EVENTS.CHAT_SELECT_REQUEST);
    const anna = stage.server.accounts[0];
    // The manager here is the first account, while the manager in the keyboard test is somebody
    // else. There the click asks for a profile; here it has to ask for a chat, whose room is `4-`
    // followed by the account's id.
    selectChat({ ...ben(), userDetail: { name: 'Ben', manager: { _id: anna.id, name: anna.name } } });
    await button('User info').click();
    await button(anna.name).click();
    await expect.poll(() => selections.mock.calls.map(([chat]) => chat.roomID)).toEqual([`4-${anna.id}`]);
  });

  test('the switch mutes, goes back on a refusal, and follows the server without asking it', async () => {
    const roomID = `3-${stage.server.roomId}`;
    const chat = selectChat(groupEntry(stage.server.roomId));
    const control = page.getByRole('switch');
    await control.click();
    // Wait for the first change to arrive before arranging the refusal, or the refusal could hit
    // the mute request instead of the unmute request.
    await expect.poll(() => chat.get('isMuted')).toBe(1);

    await refuse('/notification');
    await control.click();
    // The unmute was refused, so the switch returns to its muted position.
    await expect.element(control).not.toBeChecked();
    onBus('CHAT_MUTE_TOGGLED', { roomId: roomID, muted: 0 });
    await expect.element(control).toBeChecked();
    // Two requests are expected, the mute and the refused unmute. The event from the server turned
    // the switch back on without adding a third.
    const sent = await stage.server.requests(`/history/${roomID}/notification`);
    expect(sent.map(({ body }) => body)).toEqual([{ action: 'mute' }, { action: 'unmute' }]);
  });

  test.each([
    [500, 'Try again later'],
    [200, 'Request to join the group has been canceled'],
  ])('asks before it cancels a request, and tells of the answer %i', async (status, outcome) => {
    // The body is the same in both rows, so the status alone decides which outcome is shown.
    await stage.server.knobs.answerWith({
      method: 'DELETE',
      path: '/room/team/request',
      status,
      body: { code: 1, data: {} },
    });
    selectChat(groupEntry('team', { waitingForJoinApprove: true }));
    // The exact match in `button` matters in this test: without it, `Cancel` would also find
    // `Cancel request`.
    await button('Cancel request').click();
    await sees('If you cancel the request to join, group "team" will be removed from your chat list');
    await button('Cancel').click();
    await sees(outcome);
  });
});

describe('the shared chats', () => {
  // Queries the page at each call, so a poll sees rows that have come or gone since.
  const rows = () => [...stage.page.querySelectorAll<HTMLElement>('.js-open-shared-chat')];

  function showList() {
    const model = new ChatModel(ben());
    stage.onClose(() => model.release());
    return stage.show(new InfoPanelSharedChatsView({ model }));
  }

  // The prefix keeps the pages apart: `a` gives `a0`, `a1` and so on in rooms `3-a0`, `3-a1`, so
  // no row of one page repeats a row of another.
  function answerPage(count: number, prefix: string) {
    const list = Array.from({ length: count }, (_, n) => ({ _id: prefix + n, roomID: `3-${prefix}${n}`, name: '<b>' }));
    return stage.server.knobs.answerWith({ path: '/chatlist', body: { code: 1, data: { list } } });
  }

  test('open a group, which then learns its members, and say when none is left', async () => {
    // The spy holds the selected chat while the test still reads it, and passes what `hold`
    // returns to the cleanup.
    const selections = hear(APP_EVENTS.CHAT_SELECT_REQUEST).mockImplementation((chat) => stage.onClose(chat.hold()));
    showList();
    await expect.poll(() => rows().length).toBeGreaterThan(0);
    await userEvent.click(rows()[0] as HTMLElement);
    const chat: ChatModel = selections.mock.calls[0]?.[0];
    expect(chat.getChatInfo().title).toBe(rows()[0]?.textContent?.trim());
    await expect.poll(() => chat.getUsersCount()).toBeGreaterThan(1);

    // `rows()` returns an array copied from the page, so rows that disappear during the loop do
    // not disturb it.
    for (const row of rows()) onBus('DELETE_ROOM', { roomID: `3-${row.dataset.chatId}` });
    await sees('No shared groups yet');
  });

  test('offer another try when they could not be read, and do not call that none', async () => {
    await refuse('/chatlist');
    showList();
    await sees('Something went wrong');
    // The error and the empty text must not stand together: a failed request says nothing about
    // whether shared groups exist.
    expect(page.getByText('No shared groups yet')).not.toBeVisible();
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect.poll(() => rows().length).toBeGreaterThan(0);
    expect(page.getByText('Something went wrong')).not.toBeVisible();
  });

  test('ask again for a page that failed, and go on while the end is in sight', async () => {
    // The four answers are used in this order: page 1 gives 20 rows, page 2 fails, page 2 gives 20
    // on the second try, and page 3 gives 19. The short page ends the list, so 20 + 20 + 19 makes
    // the 59 rows expected below.
    await answerPage(20, 'a');
    await refuse('/chatlist');
    await answerPage(20, 'b');
    await answerPage(19, 'c');
    const { el } = showList();
    // A low scrolling box keeps the end out of sight, so that only the first page is asked for at
    // the start.
    Object.assign(el.style, { height: '300px', overflow: 'auto' });
    const pagesAsked = async () =>
      (await stage.server.requests('/chatlist')).map(({ search }) => Number(new URLSearchParams(search).get('page')));
    await expect.poll(() => rows().length).toBe(20);

    el.scrollTop = el.scrollHeight;
    await expect.poll(pagesAsked).toEqual([1, 2]);
    // The loader has to be gone before scrolling up, so that the failure has been dealt with by
    // then.
    await expect.poll(() => el.querySelector('.js-loader-container:not([hidden])')).toBeNull();
    el.scrollTop = 0;
    // Two frames let the list notice that its end is out of sight again.
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    // Without the fixed height and at a tenth of the size, the end stays in sight, and the
    // remaining pages must follow one another with no further scrolling.
    Object.assign(el.style, { height: '', zoom: '0.1' });
    await expect.poll(() => rows().length).toBe(59);
    expect(await pagesAsked()).toEqual([1, 2, 2, 3]);
  });
});
