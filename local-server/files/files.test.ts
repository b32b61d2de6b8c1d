/*
 * Fetches stored files over HTTP from one local server that the tests here share, checking byte
 * ranges, an empty file and unknown names.
 */
import { afterAll, expect, test } from 'vitest';
import { startLocalServer } from '..';

const server = await startLocalServer();
afterAll(() => server.close());

const addressOf = (id: string, content: string) => server.address + server.knobs.addFile(id, content).path;

// Each row holds the Range header, then the expected status, Content-Range and text. Both ends are
// inclusive, so 2-4 gives three bytes. An end past the last byte is cut to 9, and a list of ranges
// gets the whole file with 200.
test.each([
  [undefined, 200, null, '0123456789'],
  ['bytes=2-4', 206, 'bytes 2-4/10', '234'],
  ['bytes=7-', 206, 'bytes 7-9/10', '789'],
  ['bytes=8-99', 206, 'bytes 8-9/10', '89'],
  ['bytes=-3', 206, 'bytes 7-9/10', '789'],
  ['bytes=10-', 416, 'bytes */10', ''],
  ['bytes=0-1,4-5', 200, null, '0123456789'],
])('the range %s is answered with %i', async (range, ...expected) => {
  const answer = await fetch(addressOf('digits', '0123456789'), { headers: range ? { range } : {} });
  expect([answer.status, answer.headers.get('content-range'), await answer.text()]).toEqual(expected);
});

test('an empty file is served, and no name leads to anything that was not stored', async () => {
  expect(await (await fetch(addressOf('empty', ''))).text()).toBe('');
  for (const name of ['webdav/files/none', '..%2F..%2Fetc%2Fpasswd']) {
    expect((await fetch(`${server.address}/api/v2/file/${name}`)).status).toBe(404);
  }
});
