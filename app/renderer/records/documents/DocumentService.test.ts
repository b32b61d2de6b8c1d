/*
 * Checks what the document service sends and what its callers get back, mostly against a staged
 * server. The first tests compare requests as they arrived, the later ones look at callbacks,
 * promises and cancelling. Clocks and spies are put back after each test, so none of them leaks
 * into the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { loginUserManager } from '../../connection/session';
import { stageWithServerEachTest } from '../../testing';
import { DocumentService } from '.';

const stage = stageWithServerEachTest();
beforeEach(async () => void (await stage.signIn()));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Holds characters that mean something in a query: unencoded, `&` would start another parameter,
 * `#` would cut the rest off and `+` would be read as a space.
 */
const name = 'План: a&b #1 +?';

test('names and ids reach the server as they are', async () => {
  const calls = [
    () => DocumentService.checkExistenceDocument({ documentName: name }),
    () => DocumentService.checkExistenceDocument({ documentName: 'Plan', type: 'TEXT_DOCUMENT' }),
    () => DocumentService.getDocumentUrl({ id: 7, uid: 'u' }),
    () => DocumentService.getDocumentUrl({ uid: 'u&v' }),
    () => DocumentService.createDocument({ name, type: 'TEXT_DOCUMENT', chatId: '3-r' }),
    () => DocumentService.convertDocument({ fileName: name, chatId: '3-r', file: 'a/b' }),
    () => DocumentService.deleteDocument([1, 2]),
    () => DocumentService.deleteDocument(),
  ];
  // One after another, so that the requests arrive in the order of the calls. Failures are
  // ignored, as just the requests matter, and `?.` is for the deletion without ids, which returns
  // undefined.
  for (const call of calls) await call()?.catch(() => {});

  // Each request becomes method and path, its decoded parameters as a flat list, and its body. The
  // changing `_` parameter is left out.
  const sent = (await stage.server.record()).requests
    .filter(({ path }) => path.startsWith('/api/document'))
    .map(({ method, path, search, body }) => [
      `${method} ${path.replace('/api/document', '')}`,
      [...new URLSearchParams(search)].filter(([key]) => key !== '_').flat(),
      body,
    ]);
  // Eight calls make seven requests, since a deletion without ids sends nothing. Given both `id`
  // and `uid`, only the `id` travels.
  expect(sent).toEqual([
    ['GET /exists', ['documentName', name], undefined],
    ['GET /exists', ['documentName', 'Plan', 'type', 'TEXT_DOCUMENT'], undefined],
    ['GET /view/url', ['id', '7'], undefined],
    ['GET /view/url', ['uid', 'u&v'], undefined],
    ['POST /create', [], { name, type: 'TEXT_DOCUMENT', chatId: '3-r' }],
    ['POST /upload/convert', ['file', 'a/b', 'chatId', '3-r', 'fileName', name], {}],
    ['DELETE /', ['ids', '1,2'], undefined],
  ]);
});

test('a lost check of a name says "free" once, and not again when the network is back', async () => {
  const onFree = vi.fn();
  await stage.server.stop();
  await DocumentService.checkExistenceDocument({ documentName: 'Plan' }, undefined, onFree).catch(() => {});
  await stage.server.start();
  // Does what the return of the network would do: it sends the last failed request again, if one
  // was kept.
  offlineManager.lastErrorRequest?.();
  await DocumentService.checkExistenceDocument({ documentName: 'Other' }).catch(() => {});
  // The one request is the check of "Other". A replay of "Plan" would make it two, and could call
  // `onFree` a second time.
  expect([onFree.mock.calls.length, (await stage.server.requests('/exists')).length]).toEqual([1, 1]);
});

test('an upload carries the file under the chosen name', async () => {
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send');
  await stage.server.knobs.answerWith({ path: '/api/document/upload', body: { code: 1, data: { id: 7 } } });
  const success = vi.fn();
  await DocumentService.uploadDocument({ file: new File(['text'], 'a.docx'), name: 'b.docx', chatId: '3-r' }, success);
  // The spy sees every request of the test, so the upload is picked out by its form body.
  const form = send.mock.calls.map(([body]) => body).find((body) => body instanceof FormData);
  // The name is the chosen one and not the file's own `a.docx`; 4 is the length of "text".
  expect(Object.fromEntries(form ?? [])).toMatchObject({ file: { name: 'b.docx', size: 4 }, chatId: '3-r' });
  expect(success).toHaveBeenCalledWith({ id: 7 });
});

test("a document's address is the same by callback and awaited", async () => {
  const data = { url: 'https://suite.example/doc' };
  await stage.server.knobs.answerWith({ path: '/view/url', body: { code: 1, data } });
  const success = vi.fn();
  expect(await DocumentService.getDocumentUrl({ uid: 'u' }, success)).toEqual(data);
  expect(success).toHaveBeenCalledWith(data);
});

test('creating and converting wait for as long as the suite takes, and can be cancelled', async () => {
  for (const path of ['/create', '/convert']) await stage.server.knobs.hold(path);
  // Faked before the requests start, so that any time limit of theirs would run on this clock and
  // two minutes pass at once.
  vi.useFakeTimers();
  const error = vi.fn();
  const requests = [
    DocumentService.createDocument({ name, type: 'TEXT_DOCUMENT', chatId: '3-r' }, undefined, error),
    DocumentService.convertDocument({ file: 'a', fileName: name, chatId: '3-r' }, undefined, error),
  ];
  vi.advanceTimersByTime(120_000);
  expect(error).not.toHaveBeenCalled();
  for (const request of requests) request.abort();
  // Silent through the wait, then one call for each aborted request.
  expect(error).toHaveBeenCalledTimes(2);
});

// The `id` wins over the `uid`, an `&` inside a value is encoded, and an empty reference gives no
// address at all.
test.each([
  [{ id: 7, uid: 'u' }, 'https://im.example:8443/im/api/document/view/redirect?id=7'],
  [{ uid: 'u&v' }, 'https://im.example:8443/im/api/document/view/redirect?uid=u%26v'],
  [{}, undefined],
])('%j opens at %s', (reference, address) => {
  vi.spyOn(loginUserManager, 'getServer').mockReturnValue('https://im.example:8443/im');
  expect(DocumentService.getDocumentUrlForRedirect(reference)).toBe(address);
});
