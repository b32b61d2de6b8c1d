import { expect, test } from 'vitest';
import { I18nStore, type Language } from '../../core/i18n';
import { buildMessage, FileUploadHelper, type OutgoingMessage, unsentMessages } from '../../message-actions';
import { keptFiles } from '../../message-actions/unsent/keptFiles';
import { hearDialogs } from '../../testing';
import { sendingStageEachTest, setOnline } from '../../testing/sendingStage';
import { mayLeaveUnsent } from './mayLeaveUnsent';

const stage = sendingStageEachTest();

function write(text: string, roomID = stage.roomID): void {
  unsentMessages.send(buildMessage('text', { roomID, message: text }) as OutgoingMessage);
}

/** What the question says, in this order until they run out: no, yes, ... */
function answer(...answers: boolean[]): (string | undefined)[] {
  const titles: (string | undefined)[] = [];
  hearDialogs(({ title, submits, cancel }) => {
    titles.push(title);
    if (answers.shift()) submits?.[0]?.action?.();
    else cancel?.();
  });
  return titles;
}

test('it asks about what waits in all chats, files too, drops that on a yes alone, and is silent without any', async () => {
  const titles = answer(false, true);
  expect(await mayLeaveUnsent()).toBe(true);

  setOnline(false);
  write('Here');
  write('There', '3-other');
  await stage.server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 1 });
  const file = new File(['The plan'], 'plan.bin');
  FileUploadHelper.handleSend({
    roomID: stage.roomID,
    type: 2,
    file: { file: { originalName: 'plan.bin' } },
    tempFile: file,
  });
  await keptFiles.settle();
  expect(await mayLeaveUnsent()).toBe(false);
  expect([unsentMessages.all().length, (await keptFiles.read()).length]).toEqual([3, 1]);
  expect(await mayLeaveUnsent()).toBe(true);
  expect([unsentMessages.all(), await keptFiles.read()]).toEqual([[], []]);
  expect(titles).toEqual(Array(2).fill('3 messages have not been sent'));
});

test.each<[Language, number, string]>([
  ['en', 1, '1 message has not been sent'],
  ['ru', 1, '1 сообщение не отправлено'],
  ['ru', 2, '2 сообщения не отправлены'],
  ['ru', 5, '5 сообщений не отправлено'],
])('in %s, %i of them: %s', async (language, count, title) => {
  I18nStore.setState({ language });
  setOnline(false);
  for (let index = 0; index < count; index++) write(`${index}`);
  const titles = answer(false);
  await mayLeaveUnsent();
  I18nStore.setState({ language: 'en' });
  expect(titles).toEqual([title]);
});
