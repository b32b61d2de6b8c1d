import { expect, test } from 'vitest';
import type { LocalServer } from '..';
import { folderForTest, startForTest, startWithPeople } from '../testing';

function tusAs(server: LocalServer, account = server.accounts[0]) {
  const own = { Authorization: `Bearer ${server.issueSession(account.id).newToken}`, 'Tus-Resumable': '1.0.0' };
  const ask = (method: string, path: string, headers = {}, body?: BodyInit) =>
    fetch(server.address + path, { method, headers: { ...own, Connection: 'close', ...headers }, body });
  return {
    create: (sizeBytes: number, type = 'text/plain') =>
      ask('POST', '/api/upload', { 'Upload-Length': sizeBytes, 'Upload-Metadata': `filetype ${btoa(type)}` }),
    offsetOf: async (path: string) => (await ask('HEAD', path)).headers.get('Upload-Offset'),
    write: (path: string, offset: number, bytes: BodyInit) =>
      ask('PATCH', path, { 'Upload-Offset': offset, 'Content-Type': 'application/offset+octet-stream' }, bytes),
  };
}

const pathOf = (created: Response) => created.headers.get('Location') ?? '';
const fileAt = (server: LocalServer, path: string) =>
  fetch(server.address + path.replace('/api/upload/', '/api/v2/file/webdav/files/'));

test('an upload that was cut goes on after a restart, and is a file only when it is whole', async () => {
  const folder = folderForTest();
  const first = await startForTest({ folder });
  const path = pathOf(await tusAs(first).create(10));
  first.knobs.spoilNextUpload({ by: 'cut', afterBytes: 4 });
  await expect(tusAs(first).write(path, 0, '0123456789')).rejects.toThrow();
  await first.close();

  const server = await startForTest({ folder });
  const anna = tusAs(server);
  expect([await anna.offsetOf(path), (await fileAt(server, path)).status]).toEqual(['4', 404]);
  expect((await anna.write(path, 0, '0123456789')).status).toBe(409);
  expect((await anna.write(path, 4, '456789')).status).toBe(204);
  const file = await fileAt(server, path);
  expect([await file.text(), file.headers.get('Content-Type'), await anna.offsetOf(path)]).toEqual([
    '0123456789',
    'text/plain',
    '10',
  ]);
});

test('the limit is 150 MiB, not that of other requests', async () => {
  const server = await startForTest();
  const anna = tusAs(server);
  expect([(await anna.create(157_286_401)).status, (await anna.create(157_286_400)).status]).toEqual([413, 201]);

  const bytes = Buffer.alloc(33 * 1024 * 1024, 7);
  const path = pathOf(await anna.create(bytes.length, 'bad\r\ntype'));
  await anna.write(path, 0, bytes);
  expect(bytes.equals(Buffer.from(await (await fileAt(server, path)).arrayBuffer()))).toBe(true);
});

test("nobody writes into another's upload, or beyond its end", async () => {
  const server = await startForTest();
  const [anna, ben] = [tusAs(server), tusAs(server, server.accounts[1])];
  const path = pathOf(await anna.create(3));

  expect([(await ben.write(path, 0, 'Ben')).status, await ben.offsetOf(path)]).toEqual([403, null]);
  expect([(await anna.write(path, 0, 'Anna')).status, await anna.offsetOf(path)]).toEqual([413, '0']);
});

test('the others hear that a file is being sent', async () => {
  const { anna, ben, room } = await startWithPeople();
  await anna.ask(`POST /history/${room}/action`, { action: 'send_video', command: 'start' });

  expect(await ben.news()).toMatchObject({
    history_action: [{ roomID: room, userId: anna.id, action: 'send_video', command: 'start' }],
  });
  expect(await anna.news()).toEqual({});
});
