/*
 * Runs the requests panel in a browser against the stage's server, while other accounts ask,
 * withdraw and answer behind its back. What counts is what the page shows and which calls have
 * reached the server. Most tests go the same way: `letAsk` prepares the requests, `showPanel`
 * fetches the count and renders, and `chooseInPanelMenu` works the panel's menu. The requests have
 * to be there first where a test wants them in the first load.
 */
import { page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { expect, test } from 'vitest';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { AccessRequestCountModel } from '../../records/rooms';
import { button, menuItem, roomStageEachTest, sees } from '../../testing/roomStage';
import { AccessRequestsView } from './AccessRequestsView';
import { questionByNames } from './requestQuestion';

const stage = roomStageEachTest();
const rows = () => [...stage.page.querySelectorAll<HTMLElement>('.access-request')];

/**
 * Takes everybody but the first account out of the room, so that they can ask to come in, and
 * makes a link that needs approval. Then accounts ask in their order: `letAsk(2)` stands for
 * accounts[1] and accounts[2], and `letAsk(0)` just leaves an emptied room with a link.
 */
async function letAsk(count: number): Promise<void> {
  const { accounts, knobs, roomId } = stage.server;
  await stage.changeRoom('POST', { delete: accounts.slice(1).map(({ id }) => id) });
  await stage.changeRoom('PUT', { link: { create: { byApproveAccess: 1 } } });
  for (const { id } of accounts.slice(1, count + 1)) await knobs.requestAs(id, `POST /room/${roomId}/request`);
}

/**
 * Without a `roomID` it is the stage's own room, whose count is fetched before the panel is built,
 * so that the first title is right already. For another room no count is fetched.
 */
async function showPanel(options: { roomID?: string; isLinkExpired?: boolean; isConference?: boolean } = {}) {
  const { roomID = stage.chat.roomID ?? '' } = options;
  const accessRequestsCount = new AccessRequestCountModel({ roomID });
  if (!options.roomID) await accessRequestsCount.fetch();
  const panel = new AccessRequestsView({ ...options, roomID, accessRequestsCount });
  panel.$el.css({ width: 320, height: 680, float: 'left' });
  return stage.show(panel);
}

/**
 * Calls the panel's public method with a made-up click, and the search field's holder serves as
 * the element the menu belongs to.
 */
async function chooseInPanelMenu(panel: AccessRequestsView, item: string): Promise<void> {
  panel.onActionBtnClick($.Event('click') as JQuery.TriggeredEvent, panel.$('.js-search-requests'));
  await menuItem(item).click();
}

/**
 * Gathers what panels say on the bus. A key appears only once its event has come, so comparing the
 * whole object also proves which events did not come. To catch the first title, call it before the
 * panel is shown.
 */
function watchHead() {
  const head: { title?: string; isButtonHidden?: boolean; isCallButtonHidden?: boolean } = {};
  eventBus.on({
    [APP_EVENTS.DETAILS_CHANGE_PANEL_TITLE]: (title) => Object.assign(head, { title }),
    [APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE]: (isButtonHidden) => Object.assign(head, { isButtonHidden }),
    [APP_EVENTS.CONFERENCE_PANEL_CHANGE_BUTTON_STATE]: (isCallButtonHidden) =>
      Object.assign(head, { isCallButtonHidden }),
  });
  return head;
}

test('follows a request from its coming to its answer', async () => {
  const head = watchHead();
  await letAsk(0);
  await showPanel();
  await sees('No requests yet');
  expect(head).toEqual({ title: 'Requests', isButtonHidden: true });

  // Clara asks with the panel already open, so row, title and button have to follow from the
  // server's event.
  await stage.server.knobs.requestAs(stage.idOf('clara'), `POST /room/${stage.server.roomId}/request`);
  await page.getByText('Clara Mendes').click();
  expect(head).toEqual({ title: 'Requests (1)', isButtonHidden: false });
  await menuItem('Reject request').click();
  await sees('Are you sure you want to reject request Clara Mendes?');
  await button('Reject').click();
  await sees('No requests yet');
});

test('lists after an outage who asks by then, and keeps nobody chosen who has gone', async () => {
  const { accounts, knobs, roomId } = stage.server;
  await letAsk(2);
  const panel = await showPanel();
  await chooseInPanelMenu(panel, 'Select multiple requests');
  await expect.poll(() => rows().length).toBe(2);
  for (const row of rows()) row.click();
  await sees('2 requests');
  // While the line is cut, one of two leaves and two others come: 2 - 1 + 2 = 3 rows. Ben's tick
  // must go with his row, and the other tick must outlive the second reading, so the counter falls
  // from 2 to 1.
  await knobs.cutLine();
  await knobs.requestAs(stage.idOf('benjamin'), `DELETE /room/${roomId}/request`);
  for (const { id } of accounts.slice(3, 5)) await knobs.requestAs(id, `POST /room/${roomId}/request`);
  await knobs.restoreLine();
  await expect.poll(() => rows().length).toBe(3);
  await expect.element(page.getByText('Ben Okafor')).not.toBeInTheDocument();
  await sees('1 request');
});

test('accepts all but the unticked one', async () => {
  await letAsk(7);
  const panel = await showPanel();
  await chooseInPanelMenu(panel, 'Select multiple requests');
  // Nobody is chosen yet, so the answering buttons are still hidden.
  expect(button('Accept').query()).toBeNull();
  await page.getByText('Select all').click();
  const spared = page.getByRole('checkbox', { name: 'Clara Mendes' });
  await spared.click();
  await expect.element(spared).not.toBeChecked();
  await sees('6 requests');
  await button('Accept').click();
  await sees('Are you sure you want to accept 6 requests of 7?');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => rows().length).toBe(1);
  // Under "select all" the server is told who is left out, not who is meant: 7 - 1 = 6 are
  // accepted by one call with one id. The row that stays must be that very person.
  expect(await stage.bodiesSentTo('/acceptAll')).toEqual([{ excludeIds: [rows()[0]?.id] }]);
});

test('says when an answer has failed, but not when somebody else was faster', async () => {
  const { knobs } = stage.server;
  await letAsk(1);
  await showPanel();
  const accept = async (status: number) => {
    // The answer has to be prepared before the click that sends the request.
    await knobs.answerWith({ path: '/accept', status });
    await page.getByText('Ben Okafor').click();
    await menuItem('Accept request').click();
    await button('Accept').click();
  };
  await accept(500);
  await expect.element(page.getByRole('dialog')).toHaveTextContent('try again later');
  await button('Close').click();
  await accept(404);
  // Two calls by now, the 500 and the 404. Waiting for the second keeps the next prepared answer
  // from being given to it.
  await expect.poll(() => stage.server.requests('/accept')).toHaveLength(2);
  await accept(200);
  await expect.poll(() => stage.server.requests('/accept')).toHaveLength(3);
  // Even the 200 leaves the row, since rows go by the server's events and a prepared answer brings
  // none.
  expect(rows()).toHaveLength(1);
});

test('the menu of a request goes when another administrator has answered that', async () => {
  await letAsk(1);
  await showPanel();
  await page.getByText('Ben Okafor').click();
  await expect.element(menuItem('Accept request')).toBeVisible();
  // Anna's answer removes the request from the collection, and the menu listens for just that.
  await stage.server.knobs.requestAs(stage.idOf('anna'), `POST /request/${rows()[0]?.id}/reject`);
  await expect.element(menuItem('Accept request')).not.toBeInTheDocument();
});

test('a question about several goes when another administrator has answered one, or more people ask', async () => {
  const { knobs, roomId } = stage.server;
  await letAsk(3);
  const panel = await showPanel();
  await chooseInPanelMenu(panel, 'Select multiple requests');
  await expect.poll(() => rows().length).toBe(3);
  for (const row of rows().slice(0, 2)) row.click();
  await button('Accept').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Are you sure you want to accept requests');
  // The question names two people, and one of them is gone now. It must close instead of being
  // answered for the other alone, whose tick stays.
  await knobs.requestAs(stage.idOf('anna'), `POST /request/${rows()[0]?.id}/reject`);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await sees('1 request');

  await page.getByText('Select all').click();
  await button('Accept').click();
  await sees('Are you sure you want to accept 2 requests of 2?');
  // Two were left of three, so the question said "2 of 2". Liam makes it three, which would change
  // the wording, and so the question closes. "Select all" stays on and takes him in.
  await knobs.requestAs(stage.idOf('liam'), `POST /room/${roomId}/request`);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await sees('3 requests');
  expect(await stage.server.requests('/accept')).toEqual([]);
});

test('fills a tall panel page by page, and forgets ticks that a search has hidden', async () => {
  await letAsk(15);
  const panel = await showPanel();
  // Nobody scrolls here: each page that arrives has to ask for the next until the panel is full.
  panel.$el.height(1200);
  await expect.poll(() => rows().length).toBe(15);
  panel.$el.height(680);
  await chooseInPanelMenu(panel, 'Select multiple requests');
  await userEvent.click(rows()[0] as HTMLElement);
  await page.getByRole('searchbox').fill('nobody');
  await sees('Nothing found');
  await expect.element(page.getByRole('checkbox', { name: 'Select all' })).toBeDisabled();
  // The ticked row is hidden by the search, yet it still counts as chosen.
  await sees('1 request');

  await button('Cancel').click();
  await chooseInPanelMenu(panel, 'Select multiple requests');
  // The ticked request was not among the listed ones when the selection was given up, so unticking
  // the listed rows would not have been enough.
  expect(panel.$('.js-requests-counter').text()).toBe('');
});

test("acts for its own room alone, and in a conference leaves the info panel's head alone", async () => {
  await letAsk(2);
  const other = await showPanel({ roomID: '3-other' });
  // Watching starts after the other room's panel is shown, because that one is no conference tab
  // and does write the head.
  const head = watchHead();
  const panel = await showPanel({ isConference: true });
  await chooseInPanelMenu(panel, 'Accept all requests');
  await button('Accept').click();
  await expect.poll(() => panel.$('.empty-list-wrapper').is(':visible')).toBe(true);
  expect(await stage.server.requests('/acceptAll')).toMatchObject([
    { path: expect.stringContaining(stage.server.roomId) },
  ]);
  panel.onActionBtnClick($.Event('click') as JQuery.TriggeredEvent, panel.$el);
  await menuItem('Select multiple requests').click();
  // Just the conference event may have come, and the other room's panel must not have gone into
  // selecting mode.
  expect([head, other.el.matches('.access-requests--selecting')]).toEqual([{ isCallButtonHidden: true }, false]);
});

test('the notice of an expired link rejects all only when it is told to', async () => {
  await letAsk(2);
  await showPanel({ isLinkExpired: true });
  await sees('The link has expired.');
  await button('Close').click();
  // The notice comes once for each panel, so a new panel shows it again. By then a call made by
  // closing the first would have been seen.
  await showPanel({ isLinkExpired: true });
  expect(await stage.server.requests('/clear')).toEqual([]);
  await button('Reject all requests').click();
  await expect.poll(() => stage.server.requests('/clear')).toHaveLength(1);
});

test('"all" are those who had asked when the question was: it goes when somebody else does', async () => {
  await letAsk(1);
  const panel = await showPanel();
  await chooseInPanelMenu(panel, 'Accept all requests');
  await sees('Are you sure you want to accept all requests?');
  // The count rises from 1 to 2, above what it was when the question was asked, and that closes
  // it. A falling count would not.
  await stage.server.knobs.requestAs(stage.idOf('clara'), `POST /room/${stage.server.roomId}/request`);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('the notice of an expired link goes with a new one, and rejects nobody who came by that', async () => {
  const ben = stage.server.accounts[1];
  await letAsk(1);
  await showPanel({ isLinkExpired: true });
  await sees('The link has expired.');
  // The new link arrives as an update of the chat with a changed `link`, which ends the notice.
  await stage.changeRoom('PUT', { link: { create: { byApproveAccess: 1 } } });
  await expect.element(button('Close')).not.toBeInTheDocument();
  await stage.server.knobs.requestAs(ben.id, `POST /room/${stage.server.roomId}/request`);
  await sees(ben.name);
});

test('names three of the chosen and counts the others', () => {
  // Five are chosen: three are named, and 5 - 3 = 2 are counted. The name serves as the id, too.
  const chosen = [...'ABCDE'].map((name) => ({ _id: name, name }));
  expect(questionByNames('accept', chosen)).toBe('Are you sure you want to accept requests A, B, C and 2 more users?');
});
