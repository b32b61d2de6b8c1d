/*
 * Runs the document sender against a test server that answers with a fixture, then compares the
 * events heard on the bus with the payloads sent. The cases cover a preview for the composer, an
 * immediate reply, a message for a conference and an announced failure. Listeners go up before the
 * request is made, so that no event can slip by unheard.
 */
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS } from '../../core/bus';
import { MessageModel } from '../../records/messages';
import { DOCUMENT } from '../../records/messages/messages.fixture';
import { sendingStageEachTest } from '../../testing/sendingStage';
import { DocumentMessageSender, FileUploadHelper } from '..';

const stage = sendingStageEachTest();

const suiteAnswers = (path: string) => stage.server.knobs.answerWith({ path, body: { code: 1, data: DOCUMENT } });
const create = (conferenceId?: string) =>
  DocumentMessageSender.createDocument({ name: 'Budget', type: 'xlsx', chatId: stage.roomID }, conferenceId);

test('a created document waits as a preview until the user sends it', async () => {
  const [created, previews] = [stage.hear(APP_EVENTS.NERLODOCUMENT_CREATED), stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW)];
  await suiteAnswers('/create');
  await create();
  // The document exists by now, so one event was heard, yet the payload list is still empty.
  expect([created.length, await stage.payloads()]).toEqual([1, []]);

  // Hands over the previews heard so far as models. Only after this step is a payload of type 7
  // expected, with an empty caption.
  FileUploadHelper.handleUploadFiles({ models: previews.map((preview) => new MessageModel(preview)) }, { type: 1 });
  await expect
    .poll(stage.payloads)
    .toMatchObject([{ type: 7, roomID: stage.roomID, nerloDocument: DOCUMENT, message: '', silent: 1 }]);
});

test('a converted file is answered at once, and no document lands in a chat that was opened meanwhile', async () => {
  const source = await stage.hearFromBen('A file');
  const previews = stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW);
  await Promise.all([suiteAnswers('/convert'), suiteAnswers('/create')]);
  const making = [
    DocumentMessageSender.convertDocument({ file: 'a', fileName: 'a', chatId: stage.roomID }, source),
    create(),
  ];
  // The chat changes while both requests are under way. The conversion has a message to reply to,
  // so it is sent to the room in its request. The creation would only become a preview, and that
  // is dropped because the open chat no longer matches its `chatId`.
  appStateManager.updateCurrentChatID('3-other');
  await Promise.all(making);

  await expect.poll(stage.payloads).toMatchObject([{ roomID: stage.roomID, repliedMessageId: source.id }]);
  expect(previews).toEqual([]);
});

test('a document for a conference is sent and opened there', async () => {
  const opened = stage.hear(APP_EVENTS.OPENING_NERLODOCUMENT_IN_CONFERENCE);
  await suiteAnswers('/create');
  await create('conference');
  expect(opened).toHaveLength(1);
  // The event carries the message's socket part, so what is opened must equal what was sent.
  await expect.poll(stage.payloads).toEqual(opened);
});

test('a failure is announced and leaves no preview', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const [failures, previews] = [
    stage.hear(APP_EVENTS.NERLODOCUMENT_CREATING_FAILED),
    stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW),
  ];
  await stage.server.knobs.answerWith({ path: '/create', status: 409 });
  // A rejection must not end the test here, since the events and the log are what it judges.
  await create().catch(() => {});

  expect([failures, previews]).toMatchObject([[{ status: 409 }], []]);
  expect(logged).toHaveBeenCalledWith(expect.stringMatching(/nerloDocument, error: 409, time: \d\d:\d\d:\d\d$/));
});
