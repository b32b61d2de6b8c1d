/*
 * Runs the sender against a staged server and checks what a fresh start still takes for unsent.
 * Before each test one message reaches the server without its echo and another is swallowed, then
 * the sender starts again. Each test calls resumeUploads and compares what is left. The first two
 * look at those two messages, the last two add a file whose copy outlives its confirmation.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS } from '../../core/bus';
import { decryptText } from '../../core/cipher';
import { MessagesCollection } from '../../records/messages';
import { sendingStageEachTest } from '../../testing/sendingStage';
import { buildMessage, FileUploadHelper, type OutgoingMessage, resumeUploads, unsentMessages } from '..';
import { keptFiles } from './keptFiles';

const stage = sendingStageEachTest();

function write(text: string): void {
  unsentMessages.send(buildMessage('text', { roomID: stage.roomID, message: text }) as OutgoingMessage);
}

const texts = () => unsentMessages.inRoom(stage.roomID).map(({ message = '' }) => decryptText(message));

/** Only what lies on disk is left. */
function startAnew(): void {
  // The function that start returns is called at once for the first start, but handed to the stage
  // for the second, which runs until the stage closes.
  unsentMessages.start()();
  stage.onClose(unsentMessages.start());
}

/** One has arrived without its echo and lies behind many newer ones, the other never has. */
beforeEach(async () => {
  const { knobs, accounts } = stage.server;
  await knobs.withholdNext('newmessage', accounts[0].id);
  write('Arrived');
  await expect.poll(stage.payloads).toHaveLength(1);
  await knobs.swallowNext('sendMessage');
  write('Lost');
  // The swallowed message still counts as a payload, so this shows that it has left the page.
  await expect.poll(stage.payloads).toHaveLength(2);
  // A search page holds 100 messages, so 101 newer ones push the first message onto the second
  // page, and reading a single page would miss it.
  for (let count = 0; count < 101; count++) await knobs.write(accounts[0].id, stage.roomID, `${count}`);
  startAnew();
});

test('what has arrived before the quit is no longer unsent, in the open chat neither', async () => {
  const history = new MessagesCollection(null, { roomID: stage.roomID });
  for (const copy of unsentMessages.inRoom(stage.roomID)) history.addMessage(copy);
  const [arrived, lost] = unsentMessages.inRoom(stage.roomID).map(({ localID }) => localID);

  await resumeUploads();
  expect(texts()).toEqual(['Lost']);
  expect([history.findByLocalId(arrived), history.findByLocalId(lost)]).toEqual([null, expect.anything()]);
});

test('without an answer all stay', async () => {
  // The failed search is caught for its room and drops nothing.
  await stage.server.knobs.answerWith({ path: '/message/search', status: 500 });
  await resumeUploads();
  expect(texts()).toEqual(['Arrived', 'Lost']);
});

test('a file that has arrived does not go up again when the quit has kept its copy', async () => {
  // While remove does nothing, the confirmed file stays on disk. The real one has to be back
  // before resumeUploads, or the copy could not go.
  const removal = vi.spyOn(keptFiles, 'remove').mockResolvedValue(undefined);
  const previews = stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW);
  await FileUploadHelper.handleUpload([new File(['The plan'], 'plan.bin')]);
  for (const preview of previews) FileUploadHelper.handleSend(preview);
  await expect.poll(stage.payloads).toHaveLength(3);
  await expect.poll(() => removal.mock.calls).toHaveLength(1);
  removal.mockRestore();
  startAnew();

  const shown = stage.hear(APP_EVENTS.NEW_LOCAL_MESSAGE);
  await resumeUploads();
  expect([shown, await keptFiles.read()]).toEqual([[], []]);
});

test('nor when its message leaves and is confirmed while the start still reads what was unsent', async () => {
  const before = (await stage.payloads()).length;
  const previews = stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW);
  socketIOManager.disconnect();
  await FileUploadHelper.handleUpload([new File(['The plan'], 'plan.bin')]);
  for (const preview of previews) FileUploadHelper.handleSend(preview);
  await expect.poll(() => unsentMessages.all().at(-1)).toMatchObject({ file: {}, isFileUploading: false });
  startAnew();

  const removal = vi.spyOn(keptFiles, 'remove').mockResolvedValue(undefined);
  // The held search keeps the start waiting while the reconnected socket sends the message and has
  // it confirmed.
  await stage.server.knobs.hold('/message/search');
  const resuming = resumeUploads();
  socketIOManager.connect();
  await expect.poll(() => removal.mock.calls).toHaveLength(1);
  const shown = stage.hear(APP_EVENTS.NEW_LOCAL_MESSAGE);
  await stage.server.knobs.release();
  await resuming;
  expect([shown, (await stage.payloads()).length - before]).toEqual([[], 1]);
  removal.mockRestore();
});
