/*
 * Sends pictures at and beyond the limits through chat messages and the avatar upload, and checks
 * that each way in reaches the same verdict. A second table sends picture addresses that are not
 * names of stored files and expects a refusal.
 */
import { expect, test } from 'vitest';
import { blankPicture } from '../../app/shared/testing/blankPicture';
import { startWithPeople } from '../testing';

const drawing = (parts: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${parts}</svg>`;

// 8000 × 8000 is exactly 64,000,000 pixels and still passes, while one more column makes
// 64,008,000. The last drawing has 100,000 spaces plus its svg tags, so it lies just over the byte
// limit.
test.each([
  ['a picture of 64 megapixels', true, 'image/gif', blankPicture(8000, 8000)],
  ['a picture of more', false, 'image/gif', blankPicture(8001, 8000)],
  ['a drawing', true, 'image/svg+xml', drawing('<path d="M0 0h9v9z"/>')],
  ['a drawing with more than 20 references', false, 'image/svg+xml', drawing('<use href="#a"/>'.repeat(21))],
  ['a drawing of more than 100 KB', false, 'image/svg+xml', drawing(' '.repeat(100_000))],
])('%s can be a photo, a still and an avatar: %s', async (_, isTaken, mimeType, content) => {
  const { anna, knobs, pair } = await startWithPeople();
  const { name } = knobs.addFile('picture', content, mimeType);
  const plain = { name: 'webdav/files/plain', mimeType };
  const outcomes = [];
  // The same picture is the file itself, then a thumb, then a video preview. The plain file is
  // never stored, so only the picture can cause a refusal.
  for (const file of [
    { file: { name, mimeType } },
    { file: plain, thumb: { name } },
    { file: { ...plain, mimeType: 'video/mp4' }, metaData: { videoPreviewUri: name } },
  ]) {
    const heard = await anna.emit('sendMessage', { type: 2, roomID: pair, localID: `_ ${outcomes.length}`, file });
    outcomes.push('newmessage' in heard);
  }
  if (mimeType === 'image/gif') {
    const form = new FormData();
    form.append('file', new Blob([content], { type: mimeType }));
    outcomes.push((await anna.ask('POST /user/avatar', form)).status === 200);
  }
  // The set folds equal outcomes into one, so a single way in that decides differently adds a
  // second value and fails the test.
  expect(new Set(outcomes)).toEqual(new Set([isTaken]));

  // Declared as a plain upload instead of a picture, the same content must be taken even in the
  // rows that refuse it above.
  const asFile = { file: { name, mimeType: 'multipart/form-data' } };
  expect(await anna.emit('sendMessage', { type: 2, roomID: pair, localID: '_ file', file: asFile })).toHaveProperty(
    'newmessage',
  );
});

test.each([
  { type: 2, file: { file: { name: 'data:image/svg+xml,<svg/>', mimeType: 'image/svg+xml' } } },
  { type: 2, file: { file: { name: 'a' }, thumb: { name: 'https://elsewhere.example/a.png' } } },
  { type: 2, file: { file: { name: 'a' }, metaData: { videoPreviewUri: 'data:image/png;base64,AA' } } },
  { type: 5, message: 'data:image/svg+xml,<svg/>' },
])('a picture that lies elsewhere is refused: %j', async (written) => {
  const { anna, pair } = await startWithPeople();
  expect(Object.keys(await anna.emit('sendMessage', { ...written, roomID: pair, localID: '_ 1' }))).toEqual([
    'socketerror',
  ]);
});
