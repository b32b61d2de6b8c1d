/*
 * Drives the creation dialog in a browser page against a staged server, from the public entry
 * points to what the user sees, what the server was asked and what reached the chat. The staged
 * server can hold an answer back or replace it, which lets a test cancel or switch chats while a
 * request is under way. Previews are gathered from the event bus and sent messages from the stage,
 * so that the two outcomes can be told apart. The last test opens the picker of the user's own
 * documents instead.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { keepKeyboard } from '../../components/focus';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { ChatModel } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { type MessageAttributes, MessageModel } from '../../records/messages';
import { sendingStageEachTest } from '../../testing/sendingStage';
import { button, sees } from '../../testing/signInStage';
import { convertToDocument, createDocument, uploadDocumentFromDevice, uploadDocumentFromOmbra } from '..';

const TABLE = 'SPREADSHEET_DOCUMENT';
const stage = sendingStageEachTest();
let chat: ChatModel;
let previews: MessageAttributes[];

beforeEach(() => {
  // The markup in the chat's name has to come out as plain text in the dialog's message.
  chat = new ChatModel(groupEntry('<b>Team</b>', { roomID: stage.roomID }));
  previews = stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW);
});

const nameField = () => page.getByRole('textbox');
const previewNames = () => previews.map(({ nerloDocument }) => nerloDocument?.name);
/**
 * Returns a function and not a number, so that `expect.poll` can count afresh on each try.
 */
const countOf = (path: string) => async () => (await stage.server.requests(path)).length;

/**
 * Shortens each document request to the last part of its path and its query values, as in `exists
 * Plan SPREADSHEET_DOCUMENT`. The `_` parameter is left out of the comparison.
 */
async function asked(): Promise<string[]> {
  const { requests } = await stage.server.record();
  return requests
    .filter(({ path }) => path.startsWith('/api/document'))
    .map(({ path, search }) => {
      const query = [...new URLSearchParams(search)].filter(([name]) => name !== '_').map(([, value]) => value);
      return [path.split('/').at(-1), ...query].join(' ');
    });
}

async function createTable(name: string, conferenceId?: string): Promise<void> {
  await createDocument(TABLE, chat, conferenceId);
  await nameField().fill(name);
  await userEvent.keyboard('{Enter}');
}

function pick(file?: File): void {
  // The native file picker cannot be worked from the page, so its one opening click is swallowed.
  // The input stays in the document, where the chosen file and the event are then supplied by
  // hand.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(() => {});
  uploadDocumentFromDevice(chat);
  const picker = document.querySelector('input[type=file]') as HTMLInputElement;
  const choice = new DataTransfer();
  if (file) choice.items.add(file);
  picker.files = choice.files;
  picker.dispatchEvent(new Event(file ? 'change' : 'cancel'));
}

/**
 * The file is sent by the second account, and the source message is returned so that a test can
 * recognise the reply to it.
 */
async function convertBensFile(): Promise<MessageModel> {
  const { knobs, accounts } = stage.server;
  await knobs.addFile('report', 'Figures', 'application/pdf');
  const source = new MessageModel((await knobs.sendSample(accounts[1].id, stage.roomID, 'file', 'a.pdf')) as never);
  await convertToDocument(source, chat);
  return source;
}

test('a taken name brings the field back, and a free one ends in a preview', async () => {
  // Creating "Plan" as a table collides with this file, although the typed name has no extension
  // and has blanks around it.
  await stage.server.knobs.shareDocument(stage.server.accounts[0].id, stage.roomID, 'Plan.xlsx');
  await createTable(' Plan ');
  await sees('A table with that name already exists');
  await expect.element(nameField()).toHaveFocus();
  await expect.element(button('Create')).toBeVisible();

  // The field still holds the trimmed "Plan" with the focus in it, so typing " B" makes "Plan B".
  // This second Enter is the one the modal alone would not hear.
  await userEvent.keyboard(' B{Enter}');
  await sees('Table "Plan B" has been created and can be sent to the "<b>Team</b>" chat');
  await sees('The table has been created');
  await expect.element(button('Close')).toHaveFocus();
  expect(await asked()).toEqual([`exists Plan ${TABLE}`, `exists Plan B ${TABLE}`, 'create']);
  // The document ends as a preview only: no message has been sent to the chat yet.
  expect([previewNames(), await stage.payloads()]).toEqual([['Plan B.xlsx'], []]);
});

test('whoever has pressed "Create" with the mouse closes the dialog by Enter', async () => {
  stage.onClose(keepKeyboard());
  await createDocument(TABLE, chat);
  await button('Create').click();
  await expect.element(button('Close')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  expect(page.getByRole('dialog').query()).toBeNull();
});

test('nothing is offered to a chat that somebody has deleted', async () => {
  await createDocument(TABLE, chat);
  await nameField().fill('Plan');
  // The dialog was opened with `untilChatGoes`, which has to close it even with a name half
  // entered.
  eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: stage.roomID });
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

// Blanks fall back to the dated default name, a long name is not cut, and markup characters
// survive unchanged.
test.each([
  ['blanks', '   ', /^Table_[\d.]+_\d+:\d\d:\d\d.*\.xlsx$/],
  ['300 characters', 'x'.repeat(300), /^x{300}\.xlsx$/],
  ['signs', `&#+ {a} '<img src=x onerror=alert(1)>`, /^&#\+ \{a\} '<img src=x onerror=alert\(1\)>\.xlsx$/],
])('a name of %s arrives and is shown as text', async (_, typed, created) => {
  await createTable(typed);
  await expect.poll(previewNames).toEqual([expect.stringMatching(created)]);
  const body = document.querySelector('.popup__body') as HTMLElement;
  expect(body.textContent).toContain(`Table "${previewNames()[0]?.replace('.xlsx', '')}" has been created`);
  // Equal widths mean that even 300 characters without a break do not push the text out of the
  // popup.
  expect(body.scrollWidth).toBe(body.clientWidth);
});

// The field is filled with what stands before the first dot, and the last extension is put back:
// "report.final.docx" becomes "report" and then "report.docx". A name without a dot stays as it
// is.
test.each([
  ['report.final.docx', 'report.docx'],
  ['Makefile', 'Makefile'],
])('the empty file %s is checked and uploaded once, as %s', async (picked, sent) => {
  pick(new File([], picked));
  await sees('The document has been uploaded');
  expect([await asked(), previewNames()]).toEqual([[`exists ${sent}`, 'upload'], [sent]]);
});

test('a cancelled file picker leaves nothing', () => {
  pick();
  expect(document.querySelector('input[type=file], .popup')).toBeNull();
});

// Held at `/exists`, the cancelled dialog must never reach `/create`, so only the second table is
// counted there. Held at `/create`, its request has already arrived and the count is 2, yet it
// must still leave no preview.
test.each(['/exists', '/create'])('Cancel while %s is under way ends in no preview', async (path) => {
  await stage.server.knobs.hold(path);
  await createTable('Unwanted');
  await expect.poll(countOf(path)).toBe(1);
  await button('Cancel').click();
  await stage.server.knobs.release();

  await createTable('Wanted');
  await sees('The table has been created');
  expect([previewNames(), await countOf('/create')()]).toEqual([['Wanted.xlsx'], path === '/exists' ? 1 : 2]);
});

test('a conversion arrives in its own chat, and not at all after Cancel', async () => {
  await stage.server.knobs.hold('/convert');
  await convertBensFile();
  await sees('Conversion for collaboration');
  await expect.poll(countOf('/convert')).toBe(1);
  await button('Cancel').click();
  const source = await convertBensFile();
  await expect.poll(countOf('/convert')).toBe(2);
  // Switching to another chat before the answer shows that the target is fixed when the dialog
  // opens. The single expected payload also shows that the cancelled conversion sent nothing.
  appStateManager.updateCurrentChatID('3-other');
  await stage.server.knobs.release();

  await expect.poll(stage.payloads).toMatchObject([{ type: 7, roomID: stage.roomID, repliedMessageId: source.id }]);
  expect((await asked())[1]).toMatch(/^convert files\/report 3-\w+ Document_.*\.pdf$/);
});

test('a failure is told with its detail as text; a proxy that asks for a login is not', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await stage.server.knobs.answerWith({ path: '/create', status: 500, body: '<h1>Oh</h1>', contentType: 'text/html' });
  await createTable('Plan');
  await sees('The table could not be created');
  await sees('Try again later');
  await userEvent.click(document.querySelector('.js-more-info') as Element);
  await sees('code: 500, message: <h1>Oh</h1>');

  // The engine lets no real answer of 407 through to a page.
  const failures = vi.fn();
  // Listening here catches the request object that travels with the failure, which the next event
  // needs.
  eventBus.on(APP_EVENTS.NERLODOCUMENT_CREATING_FAILED, failures);
  await stage.server.knobs.answerWith({ path: '/create', status: 500 });
  await createTable('Plan');
  await expect.poll(() => failures.mock.calls).toHaveLength(1);
  // The failure is replayed with the same request object, because the dialog ignores outcomes that
  // belong to any other request.
  eventBus.trigger(APP_EVENTS.NERLODOCUMENT_CREATING_FAILED, { status: 407 }, failures.mock.lastCall?.[1]);
  expect([document.querySelector('.document-creation'), previews]).toEqual([null, []]);
});

test('a document for a call is sent, and shared when its own message is back', async () => {
  await createDocument(TABLE, chat, 'call');
  // A message from elsewhere has no `localID`, and the dialog does not yet have one to wait for;
  // two missing values must not count as a match.
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE, { _id: 'other', roomID: '3-other' });
  await nameField().fill('Plan');
  await button('Create').click();
  await sees('Opening "Plan"');

  const shared = async () =>
    (await stage.server.record()).events
      .filter(({ name }) => name.includes('doc_sharing'))
      .map(({ payload }) => payload);
  await expect
    .poll(shared)
    .toEqual([{ conferenceId: 'call', messageId: expect.stringMatching(/^\w{24}$/), mode: 'READ' }]);
  // In a call the document is sent directly, so no preview may appear beside it.
  expect(previews).toEqual([]);
});

test("the picker lists the user's own folder", async () => {
  await stage.server.knobs.shareDocument(stage.server.accounts[0].id, stage.roomID, '<i>Plan</i>.xlsx');
  await uploadDocumentFromOmbra();
  await sees('<i>Plan</i>.xlsx');
  await sees('My documents');
  // One directory request is enough, and the loading status is gone once the list is shown.
  expect([await asked(), page.getByRole('status').query()]).toEqual([['directory 0 20'], null]);
});
