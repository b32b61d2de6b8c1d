/*
 * Runs the chat view in a real browser against a test server and follows files from drop, paste or
 * fetch to the payloads that are sent. The helpers build a `DataTransfer` and dispatch synthetic
 * drag events, which the listeners on the document treat like real ones. Each test begins with a
 * second user's message and an open chat whose field is visible. Most checks poll, since rows,
 * uploads and payloads appear some time after the event that causes them.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { ChatContentView } from '../../chats';
import { APP_EVENTS, channel } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { isRevoked, pictureFile, sendingStageEachTest } from '../../testing/sendingStage';
import { DragAndDropManager } from '.';

const stage = sendingStageEachTest();

const find = (selector: string) => document.querySelector(selector) as HTMLElement;
const rows = () => [...document.querySelectorAll<HTMLElement>('.attachment-row')];
const titles = () => rows().map((row) => row.querySelector('.keyboard-message-preview__title')?.textContent);
const textFile = (name: string) => new File(['Some words'], name, { type: 'text/plain' });
const chatRowOf = (name: string) => page.getByRole('listitem').filter({ hasText: name }).element();
const canSend = () => find('.js-send-message').ariaDisabled === 'false';
const sentFiles = async () => (await stage.payloads()).map(({ file }) => file?.file);

/**
 * Files become items of the transfer, while a pair such as `['text', 'some words']` is stored as
 * data under its key.
 */
function transferOf(...items: (File | [key: string, text: string])[]): DataTransfer {
  const transfer = new DataTransfer();
  for (const item of items) item instanceof File ? transfer.items.add(item) : transfer.setData(...item);
  return transfer;
}

/**
 * The result is false when a listener has called `preventDefault`, which is how a test sees that
 * the page has kept the drop from the browser.
 */
function drag(target: Element, name: string, dataTransfer = new DataTransfer()): boolean {
  return target.dispatchEvent(new DragEvent(name, { dataTransfer, bubbles: true, cancelable: true }));
}

/** As a person does it: only what has been held over a place is let go there. */
function dropOn(target: string, ...items: Parameters<typeof transferOf>): boolean {
  const transfer = transferOf(...items);
  // The `dragover` brings up the overlay, and a drop is taken for the chat only while the overlay
  // is showing. Without this step the files would be ignored.
  drag(find(target), 'dragover', transfer);
  return drag(find(target), 'drop', transfer);
}

const drop = (...items: Parameters<typeof transferOf>) => dropOn('.popup--drag', ...items);

async function fileInfoOf(name: string): Promise<string> {
  // 'The plan' is 8 bytes long, which is the size given below. No `mimeType` is given, so the type
  // has to come from the name.
  const { path } = await stage.server.knobs.addFile('plan', 'The plan');
  return JSON.stringify({ fileOriginalName: name, url: path, size: 8 });
}

let benName: string;
beforeEach(async () => {
  const [anna, ben] = stage.server.accounts;
  benName = ben.name;
  // This message gives the list a row for the second user, which the tests drag over, drop on or
  // open.
  await stage.server.knobs.write(ben.id, anna.id, 'Hello');
  stage.page.style.height = '600px';
  stage.show(new ChatContentView({ activeTab: 'chats' }));
  await expect.element(page.getByRole('textbox', { name: /^Type your/ })).toBeVisible();
});

test('dropped files stand as rows in their order; one that is taken out is not sent, and frees its address', async () => {
  // The name must come out as text. If it were parsed as HTML, the second row would contain an
  // `img`, where null is expected below.
  const hostile = '<img src=x onerror=alert(1)>.txt';
  expect(drop(await pictureFile(300, 200), textFile(hostile), textFile('c.txt'))).toBe(false);
  await expect.poll(titles).toEqual(['view.jpg', hostile, 'c.txt']);
  const [first, second] = rows();
  await expect.poll(() => first?.querySelector('img')?.src).toMatch(/^blob:/);
  const address = first?.querySelector('img')?.src;
  expect([
    second?.querySelector('.keyboard-message-preview__description')?.textContent,
    second?.querySelector('img'),
    await isRevoked(address),
  ]).toEqual(['10 bytes', null, false]);

  (page.getByRole('button', { name: 'Cancel view.jpg' }).element() as HTMLElement).focus();
  // The first Enter takes out view.jpg. The focus must then land on the next row's cross, so that
  // Tab and Enter take out c.txt and only the middle row is left.
  await userEvent.keyboard('{Enter}{Tab}{Enter}');
  expect([rows(), await isRevoked(address)]).toEqual([[second], true]);
  // A waiting attachment holds the reload back. The request is not lost: it is carried out once,
  // after sending has emptied the collection.
  pageReload.request();
  expect(stage.reload).not.toHaveBeenCalled();

  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(() => stage.reload.mock.calls).toHaveLength(1);
  expect([await sentFiles(), rows()]).toMatchObject([[{ originalName: hostile }], []]);
});

test('of two uploads one is stopped in its bubble; the other is refused then, and arrives by its repeat disc', async () => {
  const { knobs } = stage.server;
  // Prepares three uploads to come: two stall after 2 bytes, and the one after them is refused.
  for (const by of ['stall', 'stall', 'refuse'] as const) await knobs.spoilNextUpload({ by, afterBytes: 2 });
  // Composer and heading are not covered by the overlay, yet a drop on either counts for the chat.
  dropOn('#message-box', textFile('a.txt'));
  dropOn('.js-dialog-header', textFile('b.txt'));
  await expect.poll(titles).toHaveLength(2);
  find('.js-send-message').click();
  // Both uploads must have reached the server before one is cancelled, or the test would stop a
  // file that has not begun.
  await expect
    .poll(async () => (await stage.server.record()).requests.filter(({ method }) => method === 'PATCH'))
    .toHaveLength(2);

  await page.getByRole('button', { name: 'Cancel loading' }).first().click();
  await page.getByRole('button', { name: 'Stop' }).click();
  await page.getByRole('button', { name: 'Send again', exact: true }).click();
  await expect.poll(sentFiles).toMatchObject([{ originalName: 'b.txt' }]);
  expect(find('.dialog-chat').textContent).not.toContain('a.txt');
});

test('with a hundred attachments the newest row, the field and most of the history stay in view', async () => {
  drop(...Array.from({ length: 100 }, (_none, index) => textFile(`${index}.txt`)));
  await expect.poll(titles).toHaveLength(100);

  const list = find('.attachment-list');
  // What is left to scroll below the visible part is under one pixel, so the list stands at its
  // newest row.
  await expect.poll(() => list.scrollHeight - list.scrollTop - list.clientHeight).toBeLessThan(1);
  expect(list.className).toMatch(/more-above/);
  expect(find('#message-box').getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight);
  expect(find('.dialog-chat').clientHeight).toBeGreaterThan(250);
});

test('the overlay shows for a drag from outside, not for one out of the history, which names its file', async () => {
  const overlay = find('.popup-layout--drag');
  // No `dragstart` came before this, so the drag counts as one from outside.
  drag(find('.dialog-chat'), 'dragenter');
  expect(overlay.checkVisibility()).toBe(true);
  drag(chatRowOf(benName), 'dragenter');
  expect(overlay.checkVisibility()).toBe(false);

  drop(textFile('notes.txt'));
  await expect.poll(canSend).toBe(true);
  find('.js-send-message').click();
  await expect.poll(() => find('.dialog-chat [data-drag-drop]')?.dataset.dragDrop).toContain('webdav');
  // The same transfer serves `dragstart` and the later drop, because `describeDrag` writes into it
  // the `fileInfo` that the drop reads.
  const transfer = new DataTransfer();
  drag(find('.dialog-chat [data-drag-drop]'), 'dragstart', transfer);
  drag(find('.dialog-chat'), 'dragover');
  expect(overlay.checkVisibility()).toBe(false);

  // The other chat's row takes this drop. The file is then fetched and sent there, so the second
  // payload has that user's id in its room.
  drag(chatRowOf(benName), 'drop', transfer);
  await expect.poll(() => titles().length === 1 && canSend()).toBe(true);
  find('.js-send-message').click();
  await expect.poll(sentFiles).toMatchObject(Array(2).fill({ originalName: 'notes.txt', size: 10 }));
  expect((await stage.payloads())[1]?.roomID).toContain(stage.server.accounts[1].id);
});

test('a chat that is only for reading takes no drop, on its history or on its row', async () => {
  const chat = channel('chats-channel').request(APP_EVENTS.CHAT_MODEL);
  // The drag handler asks the chat model anew on every `dragenter` and `dragover`, so the spy
  // takes effect without rendering again.
  vi.spyOn(Object(chat), 'isReadOnlyChat').mockReturnValue(true);
  drag(find('.dialog-chat'), 'dragenter');
  expect(find('.popup-layout--drag').checkVisibility()).toBe(false);

  drag(find('.contacts-list__item--active'), 'drop', transferOf(textFile('a.txt')));
  await expect.element(page.getByRole('heading', { name: 'Error' })).toBeVisible();
});

// Taking out the placeholder fires the cancel event, which aborts the fetch. After a change of
// chat, `attachLater` also refuses a file that belongs to the chat before.
test.each<[string, () => unknown]>([
  ['its placeholder is taken out', () => find('.js-delete-media').click()],
  ['another chat is opened', () => page.elementLocator(chatRowOf(benName)).click()],
])('a file being fetched turns sending off, and comes to nothing when %s', async (_name, giveUp) => {
  await stage.server.knobs.hold('/plan');
  await page.getByRole('textbox', { name: /^Type your/ }).fill('Look');
  // The promise is kept and not awaited: the placeholder is made before the first wait inside the
  // call, so its row can be checked at once while the server holds its answer.
  const fetching = DragAndDropManager.handleDropMediaFile(await fileInfoOf('plan.txt'));
  expect([titles(), canSend()]).toEqual([['plan.txt'], false]);

  await giveUp();
  await fetching;
  expect(titles()).toEqual([]);
  // The text decides in the end. With 'Look' still in the field sending is possible again; the
  // field of another chat is empty, so it is not.
  expect(canSend()).toBe(find('#message-box').textContent === 'Look');
});

test('what is dropped by address is fetched without the token, and only from where it may be', async () => {
  const { path } = await stage.server.knobs.addFile('Photo.JPG', 'bytes', 'text/plain');
  const handed = stage.hear(APP_EVENTS.DRAG_AND_DROP);
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const dropText = (text: string) =>
    DragAndDropManager.handleDrop(new DragEvent('drop', { dataTransfer: transferOf(['text', text]) }));

  // The first two are turned down by the check for http or https and log nothing. The missing file
  // logs its bad status: one error.
  for (const text of ['some words', 'data:text/plain,a', `${stage.server.address}/missing`]) await dropText(text);
  // Cut JSON, null and a `url` without a leading slash each fail the schema and log once, which
  // makes four errors with the one above.
  for (const info of ['{"cut', 'null', '{"fileOriginalName":"a","url":"@elsewhere/a"}'])
    await DragAndDropManager.handleDropMediaFile(info);
  expect([handed, rows(), logged.mock.calls.length]).toEqual([[], [], 4]);

  // The server calls this file text/plain, but the jpg in its name makes the type image/png. The
  // second file goes the other way, where the type is read from the ending: image/jpeg.
  await dropText(stage.server.address + path);
  await DragAndDropManager.handleDropMediaFile(await fileInfoOf('Scan.JPG'));
  expect(handed.flat().map((file) => [Object(file).name, file.type])).toEqual([
    ['Photo.JPG', 'image/png'],
    ['Scan.JPG', 'image/jpeg'],
  ]);
  const [{ headers = {} } = {}] = await stage.server.requests('Photo.JPG');
  expect(Object.keys(headers).join()).not.toMatch(/token|authorization|cookie/);
});

// Only in the composer does text beside a PNG make it a picture of that text, to be left out.
// Without text, or when pasted into the history, the picture is attached too.
test.each([
  ['#message-box', '', ['image.png', 'a.txt']],
  ['#message-box', 'A1\tB1', ['a.txt']],
  ['.dialog-chat', 'A1\tB1', ['image.png', 'a.txt']],
])('files pasted into %s beside the text "%s" attach %j', async (target, text, names) => {
  const clipboardData = transferOf(
    ['text/plain', text],
    await pictureFile(9, 9, 'image.png', 'image/png'),
    textFile('a.txt'),
  );
  // The event has to bubble, since the paste listeners sit on the composer and the history as a
  // whole.
  find(target).dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  await expect.poll(titles).toEqual(names);
});
