import { expect, test } from 'vitest';
import { type Client, connect, folderForTest, type Json, startForTest, startWithPeople } from '../testing';

const ask = (client: Client, request: string, body?: object) => client.ask(request.replace(' ', ' /../document'), body);
const create = (client: Client, chatId: string, name = 'Plan') =>
  ask(client, 'POST /create', { name, type: 'SPREADSHEET_DOCUMENT', chatId });

async function modulesOf(client: Client): Promise<Record<string, string>> {
  const { ModuleUrls } = (await ask(client, 'GET /settings')).ModuleSettings;
  return Object.fromEntries(ModuleUrls.map(({ Name, Url }: Json) => [Name, Url]));
}

test('a name is taken for its owner alone, until the owner deletes the document', async () => {
  const { anna, ben, room } = await startWithPeople();
  const plan = await create(anna, room);
  expect(plan).toMatchObject({
    name: 'Plan.xlsx',
    mimeType: expect.stringMatching(/sheet$/),
    links: [{ accessType: 0 }],
  });

  const exists = async (client: Client, query: string) =>
    (await ask(client, `GET /exists?documentName=${query}`)).status;
  const queries = ['Plan&type=SPREADSHEET_DOCUMENT', 'Plan.xlsx', 'Plan', 'Plan&type=TEXT_DOCUMENT'];
  expect(await Promise.all(queries.map((query) => exists(anna, query)))).toEqual([200, 200, 404, 404]);
  expect(await exists(ben, 'Plan.xlsx')).toBe(404);

  expect((await ask(ben, `DELETE /?ids=${plan.id}`)).status).toBe(403);
  await ask(anna, `DELETE /?ids=${plan.id}`);
  expect(await exists(anna, 'Plan.xlsx')).toBe(404);
  expect((await create(anna, room)).id).not.toBe(plan.id);
});

test('uploaded and converted texts can be read through their links, and are listed page by page', async () => {
  const { server, anna, room } = await startWithPeople();
  server.knobs.addSamples();
  const form = new FormData();
  form.set('file', new File(['Milk & tea'], 'Покупки.txt', { type: 'text/plain' }));
  form.set('chatId', room);
  const uploaded = await ask(anna, 'POST /upload', form);
  const converted = await ask(anna, `POST /upload/convert?file=files/agenda&chatId=${room}&fileName=Agenda.txt`, {});
  const read = async ({ links }: Json) =>
    (await fetch(`${server.address}/api/document/view/redirect?uid=${links[0].id}`)).text();

  expect(await read(uploaded)).toMatch(/<title>Покупки.txt.*readonly>\nMilk &#38; tea/s);
  expect(await read(converted)).toContain('The autumn release');
  expect(await ask(anna, 'GET /directory?page=1&size=3')).toMatchObject({
    content: [{ name: 'Покупки.txt' }],
    totalElements: 4,
    last: true,
  });
});

test("by its id only the chat's members open and save a document, known by their cookie", async () => {
  const { server, anna, room } = await startWithPeople();
  const { id } = await create(anna, room, '</title><img src=x onerror=alert(1)>');
  const { Ombra } = await modulesOf(anna);
  const post = (path: string, body: object, headers = {}) =>
    fetch(Ombra + path, { method: 'POST', body: JSON.stringify(body), headers });
  async function visit(login: string, password = server.state.password) {
    const cookie = (await post('/session', { login, password })).headers.get('set-cookie')?.split(';')[0] ?? '';
    const { status } = await post(`/save/${id}`, { text: `By ${login}` }, { cookie });
    return [status, await (await fetch(`${Ombra}/doc.html?id=${id}`, { headers: { cookie } })).text()];
  }

  expect(await visit('benjamin')).toEqual([200, expect.stringMatching(/^(?!.*<img).*By benjamin/s)]);
  expect(await visit('yulia')).toEqual([403, expect.stringContaining('not open to you')]);
  expect(await visit('anna', 'wrong')).toEqual([403, expect.stringContaining('Sign in to the suite')]);
  expect((await post('/session', {}, { Origin: 'http://127.0.0.1:1' })).status).toBe(403);
});

test('every module has an origin of its own, which closes with the server and comes back with it', async () => {
  const folder = folderForTest();
  const first = await startForTest({ folder });
  const { Cordo, ...modules } = await modulesOf(await connect(first, 'anna'));
  expect([Cordo, new Set([Cordo, ...Object.values(modules)]).size]).toEqual([first.address, 5]);
  const icons = [modules.Ombra, modules.Calendar].map(async (origin) => (await fetch(`${origin}/icon.svg`)).status);
  expect(await Promise.all(icons)).toEqual([200, 404]);

  await first.close();
  await expect(fetch(`${modules.Pintel}/`)).rejects.toThrow();
  expect(await modulesOf(await connect(await startForTest({ folder }), 'anna'))).toMatchObject({
    Ombra: modules.Ombra,
  });
});
