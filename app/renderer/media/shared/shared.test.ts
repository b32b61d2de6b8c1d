/*
 * Runs the media lists, counters, playlist and archive in a browser against the stage's test
 * server. A typical test has the server receive messages, calls `connect` and then `openList`, and
 * polls what the page shows. The order matters, since a list settles which form of paging it uses
 * when it is built, from the version that `connect` has set. Messages sent after `connect` come as
 * live events, those before it through the pages.
 */
import { page, userEvent } from '@vitest/browser/context';
import { unzipSync } from 'fflate';
import $ from 'jquery';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { hostIpcHelpers } from '../../core/host';
import { AudioPlaylist, SharedMediaCountersView } from '..';
import { mediaStageEachTest } from '../testing/mediaStage';
import { downloadFilesAsArchive } from './downloadFilesAsArchive';
import { GroupMediaPanelView } from './list/GroupMediaPanelView';
import { getContextMenuItems } from './list/itemMenu';
import { MEDIA_KINDS, type MediaKind } from './mediaKinds';
import { MessageMediaModel } from './records/MessageMediaModel';

const stage = mediaStageEachTest();
// Spies and replaced globals would otherwise reach into the next test.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const roomID = () => `3-${stage.server.roomId}`;
const benId = () => stage.server.accounts[1].id;
/**
 * The second argument is the first number: `numbered(30, 16)` runs from 16.pdf to 45.pdf.
 */
const numbered = (count: number, from = 1) => Array.from({ length: count }, (_, index) => `${from + index}.pdf`);
/**
 * Names come in the order of the document, so a comparison checks the order as well as the
 * presence of the items.
 */
const shownNames = () =>
  [...document.querySelectorAll<HTMLElement>('.js-media-messages .media-list')].map(({ title }) => title);
const scrollTo = (top: number) => document.querySelector('.media-panel__scroller')?.scrollTo(0, top);
const remove = (...messageID: unknown[]) =>
  stage.server.knobs.emitAs(benId(), 'deleteMessage', { messageID, delForAll: true });
/**
 * Addresses for older servers do not contain "/media", so their requests are not found here.
 */
const pagesAsked = async () =>
  (await stage.server.requests('/media')).map(({ search }) => new URLSearchParams(search).get('page'));

/**
 * The version is set on both sides, in the app's state and on the server, so that the client asks
 * in the form the server answers. Waiting for the login makes sure that later messages reach the
 * client over the socket.
 */
async function connect(version = '1.11.0') {
  appStateManager.setSystemInfo([{ name: 'ss', instanceList: [{ status: 'UP', version }] }]);
  await stage.server.knobs.setVersion(version);
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
}

/**
 * The fixed height makes the list scroll, so further pages wait until a test moves towards the
 * end.
 */
function openList(name: MediaKind['name'], isShortVersion = false) {
  const place = stage.page.appendChild(document.createElement('div'));
  place.style.cssText = 'width: 300px; height: 400px';
  const kind = MEDIA_KINDS.find((each) => each.name === name) as MediaKind;
  return stage.show(new GroupMediaPanelView({ chat: stage.chat, roomID: roomID(), kind, isShortVersion }), place);
}

/**
 * It scrolls anew at each poll, because a page that has arrived makes the list longer and moves
 * its end away. The state turns complete with a page of fewer than 20 records.
 */
async function scrollToEnd(list: GroupMediaPanelView) {
  const stateAtEnd = () => {
    scrollTo(99_999);
    return list.months.state;
  };
  await expect.poll(stateAtEnd).toBe('complete');
}

// The 45 files come as 20, 20 and 5, and the short third page ends the reading.
test.each([
  ['1.11.0', ['1', '2', '3']],
  ['1.9.0', []],
])('on server %s, 45 files of two months stand newest first, each once', async (version, pages) => {
  // Forty days are longer than any month, so the two batches fall into different months.
  await stage.server.knobs.advanceClock(-40 * 86_400_000);
  await stage.receive('file', ...numbered(15));
  await stage.server.knobs.advanceClock(40 * 86_400_000);
  await stage.receive('file', ...numbered(30, 16));
  await connect(version);
  await scrollToEnd(openList('files'));
  expect(shownNames()).toEqual(numbered(45).reverse());
  expect([...document.querySelectorAll('.js-media-messages')].map((month) => month.childElementCount)).toEqual([
    30, 15,
  ]);
  expect(await pagesAsked()).toEqual(pages);
});

// The first page shows 30 to 11. One file more and three fewer turn the covered count from 20 into
// 18, so the next request is for page 1 again. It now holds 31 and 27 to 9, of which just 10 and 9
// are new; page 2 brings the last eight.
test('files that come and go between the pages make it skip and repeat nothing; a failed page is asked again', async () => {
  const files = await stage.receive('file', ...numbered(30));
  await connect();
  const list = openList('files');
  await expect.poll(shownNames).toHaveLength(20);
  await stage.receive('file', '31.pdf');
  await remove(...files.slice(-3).map(({ _id }) => _id));
  await expect.poll(shownNames).toHaveLength(18);

  await stage.server.knobs.answerWith({ path: '/media', status: 500 });
  scrollTo(99_999);
  await expect.element(page.getByText('Loading error')).toBeVisible();
  // A failed page must not pass for an empty list.
  await expect.element(page.getByText('No shared files yet')).not.toBeVisible();
  // Leaving the end and letting two frames pass makes the next scroll a new approach to the end,
  // which asks for the failed page again.
  scrollTo(0);
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
  await scrollToEnd(list);
  expect(shownNames()).toEqual(['31.pdf', ...numbered(27).reverse()]);
});

// Page 2 would begin at 25, but once 45 has gone 25 belongs to page 1. The list therefore drops
// the answer under way and, with 19 items covered, asks for page 1 before going on.
test('a file that goes while the next page is on its way makes it skip none', async () => {
  const files = await stage.receive('file', ...numbered(45));
  await connect();
  const list = openList('files');
  await expect.poll(shownNames).toHaveLength(20);
  await stage.server.knobs.hold('/media');
  scrollTo(99_999);
  // The request must be out before the deletion, since sending one resets the mark that something
  // has shifted.
  await expect.poll(pagesAsked).toHaveLength(2);
  await remove(files.at(-1)?._id);
  await expect.poll(shownNames).toHaveLength(19);
  await stage.server.knobs.release();
  await scrollToEnd(list);
  expect(shownNames()).toEqual(numbered(44).reverse());
});

test.each(['1.11.0', '1.9.0'])(
  'on server %s, what came and went during an outage is made up for, and the pages below skip nothing',
  async (version) => {
    const files = await stage.receive('file', ...numbered(45));
    await connect(version);
    const list = openList('files');
    await expect.poll(shownNames).toHaveLength(20);
    const { withholdNext } = stage.server.knobs;
    // The first account is kept from hearing of the two new files and the deletion, as if its
    // socket had been down.
    for (const event of ['newmessage', 'newmessage', 'message_deleted']) {
      await withholdNext(event, stage.server.accounts[0].id);
    }
    await stage.receive('file', ...numbered(2, 46));
    await remove(...files.slice(-4, -1).map(({ _id }) => _id));
    // The list still shows 45 to 26, which proves that the events were really withheld.
    expect(shownNames()).toEqual(numbered(20, 26).reverse());

    // One page is enough to catch up: it holds 47, 46, 45 and 41 to 25, and so reaches below 26,
    // the oldest item shown. Files 44 to 42 are newer than its end but not in it, so they are
    // taken out.
    channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
    // Files 42 to 44 are the ones deleted: the slice leaves out the last of the 45.
    const left = [...numbered(41), ...numbered(3, 45)].reverse();
    await expect.poll(() => shownNames().slice(0, 4)).toEqual(left.slice(0, 4));
    await scrollToEnd(list);
    expect(shownNames()).toEqual(left);
  },
);

// The list has to recover without a scroll or a click, through the request that is sent again when
// the network returns.
test('without a network the list says so, and loads when it is back', async () => {
  await stage.receive('file', '1.pdf');
  await connect();
  await stage.server.knobs.dropRequest({ path: '/media', times: 99 });
  offlineManager.handleOffline();
  // Registered before the checks, so that a failure here does not leave later tests offline.
  onTestFinished(offlineManager.handleOnline);
  openList('files');
  await expect.element(page.getByText('No connection')).toBeVisible();
  // The server has to answer again before the app goes online, or the repeated request would be
  // dropped too.
  await stage.server.knobs.behave();
  offlineManager.handleOnline();
  await expect.poll(shownNames).toEqual(['1.pdf']);
  await expect.element(page.getByText('No connection')).not.toBeVisible();
  await expect.element(page.getByText('Loading error')).not.toBeVisible();
});

// The address ends the text and has a line of its own, so the description is cut down to what
// stands before it. The tag in the text must appear as typed characters and not turn into markup.
test('a link is listed without being said twice, and leaves with its month when an edit takes it out', async () => {
  await connect();
  openList('link');
  const empty = page.getByText('No shared links yet');
  await expect.element(empty).toBeVisible();
  // "<b>Look " takes 8 characters and the address 19.
  const entities = [{ type: 3, offset: 8, length: 19 }];
  const { _id, message } = await stage.server.knobs.write(benId(), roomID(), '<b>Look https://example.org', {
    entities,
  });
  await expect.element(page.getByRole('link', { name: 'https://example.org' })).toBeVisible();
  await expect.element(page.getByText('<b>Look', { exact: true })).toBeVisible();

  // Without entities the message is no longer a link. The item leaves its month, and the month,
  // now empty, leaves the list.
  await stage.server.knobs.requestAs(benId(), `POST /message/update/${_id}`, { message, entities: [] });
  await expect.element(empty).toBeVisible();
  expect(document.querySelector('.info-panel-item-media__month')).toBeNull();
});

test('of a message with hundreds of links only those near the view are drawn, and the others as one scrolls to them', async () => {
  const addresses = Array.from({ length: 300 }, (_, index) => `https://page${index}.example.org`);
  // One entity over the 25 characters of the first address makes the message a link; the other 299
  // addresses are found in the text.
  const entities = [{ type: 3, offset: 0, length: 25 }];
  await connect();
  await stage.server.knobs.write(benId(), roomID(), addresses.join(' '), { entities });
  const list = openList('link');
  const shown = () => [...document.querySelectorAll('.js-media-messages a')].map(({ textContent }) => textContent);
  await expect.poll(() => shown().length).toBeGreaterThan(20);
  // After two frames the drawing has had time to go on, so a list that draws too much would show
  // it here.
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
  expect(shown()).toEqual(addresses.slice(0, shown().length));
  expect(shown().length).toBeLessThan(100);

  const shownAtEnd = () => {
    scrollTo(99_999);
    return shown();
  };
  await expect.poll(shownAtEnd).toEqual(addresses);
  // Its preview has come, say: what the user looks at stays.
  const message = list.months.at(0)?.messages.at(0);
  // This is the event the model raises when a preview arrives. The check follows without polling,
  // so the redrawing may not fall back to the first few links even for a moment.
  message?.trigger('change', message);
  expect(shown()).toEqual(addresses);
});

// The list shows the newest on top while the playlist runs from old to new, so B follows A. C
// arrives after the page was loaded and must join the others.
test('after a clip comes the one above it, also when the list has closed', async () => {
  const [first, second] = await stage.receive('audio', 'A', 'B');
  await connect();
  const list = openList('audio');
  await expect.poll(() => list.months.state).toBe('complete');
  const [third] = await stage.receive('audio', 'C');
  await expect.poll(() => list.months.totalCount).toBe(3);
  // Closing the list releases its items but leaves them in their months, where the playlist still
  // finds them.
  list.remove();
  expect(AudioPlaylist.attachmentCollection.map(({ id }) => id)).toEqual([first?._id, second?._id, third?._id]);
  // The playlist is shared by the tests of this module and would keep its clips.
  AudioPlaylist.destroy();
});

// The second click on 2.pdf takes it out again, which leaves 3.pdf and 1.pdf. They are equally
// large, so the total is twice the size of one.
test('chosen files are downloaded together; a safe chat offers only to remove them', async () => {
  const [file] = await stage.receive('file', ...numbered(3));
  await connect();
  // The spy stands in for the host's download, so nothing is saved and its arguments can be read.
  const download = vi.spyOn(hostIpcHelpers, 'downloadMultiple').mockImplementation(() => {});
  const list = openList('files');
  const choose = async (...names: string[]) => {
    list.onActionBtnClick({} as JQuery.TriggeredEvent, list.$el);
    await page.getByRole('menuitem', { name: 'Select' }).click();
    for (const name of names) await page.getByTitle(name).click();
  };
  await choose('3.pdf', '2.pdf', '1.pdf', '2.pdf');
  await expect.element(page.getByText('2 files')).toBeVisible();
  list.$('[data-option="js-download-selection"]').trigger('click');
  const size = file?.file?.file?.size ?? 0;
  expect(download.mock.calls).toMatchObject([
    [{ files: [{ name: '3.pdf', size }, { name: '1.pdf' }], size: 2 * size }],
  ]);
  // Downloading ends the choosing at once.
  expect(list.selectedCollection.length).toBe(0);

  // The tools are checked in both states of the chat with the same item chosen: a change of the
  // room must redraw what is offered and leave the choice alone.
  stage.changeRoom({ safeChat: 1 });
  await choose('1.pdf');
  const offered = () =>
    list
      .$('.js-tools-panel [data-option]')
      .get()
      .map(({ dataset }) => dataset.option);
  expect(offered()).toEqual(['js-delete-selection']);
  stage.changeRoom({ safeChat: 0 });
  expect(offered()).toEqual(['js-download-selection', 'js-forward-selection', 'js-delete-selection']);
  expect(list.selectedCollection.length).toBe(1);
});

// The entry was allowed when the menu opened, so the menu has to follow the chat and not just
// check it at the start.
test('an open menu closes when its chat turns safe', async () => {
  await stage.receive('file', '1.pdf');
  await connect();
  openList('files');
  await page.getByTitle('1.pdf').click({ button: 'right' });
  const entry = page.getByRole('menuitem', { name: 'Download' });
  await expect.element(entry).toBeVisible();
  stage.changeRoom({ safeChat: 1 });
  await expect.element(entry).not.toBeInTheDocument();
});

test('"Select" leads the focus to the items, and "Cancel" back to the button of the menu', async () => {
  await stage.receive('file', '1.pdf');
  await connect();
  const button = stage.page.appendChild(document.createElement('button'));
  // Plays the part of the panel's header, which hides the button on this event. A hidden button
  // cannot take the focus, so the list must have it shown again before giving the focus back.
  eventBus.on(APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE, (isHidden) => button.toggleAttribute('hidden', isHidden));
  const list = openList('files');
  await expect.poll(shownNames).toHaveLength(1);
  button.focus();
  list.onActionBtnClick({} as JQuery.TriggeredEvent, $(button));
  await expect.element(page.getByRole('menuitem', { name: 'Select' })).toBeVisible();
  (page.getByRole('menuitem', { name: 'Select' }).element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement?.closest('.js-media-messages')).not.toBeNull();
  // A click raised by script does not move the focus, so it is put on "Cancel" first, where a
  // user's would be.
  list.$('.js-toolbar-cancel').trigger('focus').trigger('click');
  expect(document.activeElement).toBe(button);
});

// The steps build on each other: a second file replaces the first, and another click on the chosen
// one leaves nothing.
test('the compact list holds one choice at most', async () => {
  await stage.receive('file', ...numbered(2));
  await connect();
  const list = openList('files', true);
  const chosen = () =>
    list
      .$('.media-files__file--active .media-list')
      .get()
      .map(({ title }) => title);
  for (const [name, left] of [
    ['1.pdf', ['1.pdf']],
    ['2.pdf', ['2.pdf']],
    ['2.pdf', []],
  ] as const) {
    await page.getByTitle(name).click();
    expect(chosen()).toEqual(left);
  }
});

// Each row changes one condition. Read-only takes away reply and delete, a safe chat takes away
// forward and download, and a photo without its file keeps nothing but delete.
test.each([
  ['a group', {}, true, 'go-to-message reply forward download delete'],
  ['a channel', { readOnly: 1, userStatus: 0 }, true, 'go-to-message forward download'],
  ['a safe chat', { safeChat: 1 }, true, 'go-to-message reply delete'],
  ['a group, without its file', {}, false, 'delete'],
] as const)('the menu of a photo in %s', async (_where, room, hasFile, options) => {
  const [photo] = await stage.receive('photo', 'lake');
  stage.changeRoom(room);
  const item = MessageMediaModel.ofList({ ...photo, file: hasFile ? photo?.file : undefined }, 1);
  expect(
    getContextMenuItems(item, stage.chat)
      .map(({ option }) => option)
      .join(' '),
  ).toBe(options);
});

// The first of the five numbers is photos, the second files and the last links.
test('counters count what the server has confirmed, once, and follow a deletion and an edit', async () => {
  const [old] = await stage.receive('photo', 'old');
  await connect();
  const showDetailsWrapper = vi.fn();
  stage.show(
    new SharedMediaCountersView({ roomID: roomID(), chatModel: stage.chat, isUserProfile: false, showDetailsWrapper }),
  );
  const counts = () => [...document.querySelectorAll('.js-media-count')].map(({ textContent }) => textContent).join();
  await expect.poll(counts).toBe('1,0,0,0,0');

  const [file = {}] = await stage.receive('file', 'new.pdf');
  await expect.poll(counts).toBe('1,1,0,0,0');
  // None of these may count: the first has an id already counted, the second is a local copy and
  // the third belongs to another room.
  for (const repeat of [file, { ...file, _id: '_ 1', localID: '_ 1' }, { ...file, _id: 'b', roomID: '3-other' }]) {
    eventBus.trigger(APP_EVENTS.NEW_MESSAGE, repeat);
  }
  expect(counts()).toBe('1,1,0,0,0');
  // A deletion makes the counters ask the server again after a pause of 100 ms, hence the polling.
  await remove(old?._id);
  await expect.poll(counts).toBe('0,1,0,0,0');

  const entities = [{ type: 3, offset: 0, length: 10 }];
  const { _id } = await stage.server.knobs.write(benId(), roomID(), 'im.example', { entities });
  await expect.poll(counts).toBe('0,1,0,0,1');
  // The edit takes the link out, and the event does not say so; the count falls because it is read
  // anew.
  await stage.server.knobs.requestAs(benId(), `POST /message/update/${_id}`, { message: 'No link' });
  await expect.poll(counts).toBe('0,1,0,0,0');
});

// The first file does not exist on the server but still gives the archive its name. The slash in
// the second name becomes an underscore, so the entry carries no path.
test('an archive is named after its first file, and leaves out one that cannot be had', async () => {
  const [file] = await stage.receive('file', 'b.pdf');
  const chunks: BlobPart[] = [];
  // Collects in memory what would be written to disk, so that the archive can be unpacked and its
  // entry's length compared with the file's.
  const createWritable = () => ({ write: (chunk: BlobPart) => chunks.push(chunk), close() {} });
  const showSaveFilePicker = vi.fn(() => ({ createWritable }));
  // The real function opens a dialog that the test could not answer.
  vi.stubGlobal('showSaveFilePicker', showSaveFilePicker);
  await downloadFilesAsArchive([
    { fileUrl: '/api/v2/file/none', fileOriginalName: 'a.pdf' },
    { fileUrl: `/api/v2/file/${file?.file?.file?.name}`, fileOriginalName: '../b.pdf' },
  ]);
  const entries = unzipSync(new Uint8Array(await new Blob(chunks).arrayBuffer()));
  expect(showSaveFilePicker).toHaveBeenCalledWith({ suggestedName: 'a.pdf.zip' });
  expect(Object.entries(entries).map(([name, { length }]) => [name, length])).toEqual([
    ['.._b.pdf', file?.file?.file?.size],
  ]);
});
