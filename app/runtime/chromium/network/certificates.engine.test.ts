/*
 * Tests, in a real browser, what happens to requests whose server shows a self-signed certificate.
 * A local TLS server picks an identity for each connection and notes what it hears and under which
 * identity, while `trustOnly` installs a judge that accepts one fingerprint at most. The tests
 * then compare the page's result with the server's notes, since a request can look refused and
 * still have arrived. All tests share one trial, so servers and judges are undone as each test
 * finishes.
 */
import { X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { createSecureContext } from 'node:tls';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import type { CertificateError } from '../../api';
import { selfSignedCertificate } from '../../testing/selfSignedCertificate';
import { startTrial, type Trial } from '../../testing/trialRuntime';
import { describeCertificate } from './certificates';

let trial: Trial;
beforeAll(async () => {
  trial = await startTrial();
});
afterAll(() => trial.end());

function identity() {
  const keys = selfSignedCertificate();
  return { context: createSecureContext(keys), ...describeCertificate(new X509Certificate(keys.cert)) };
}
type Identity = ReturnType<typeof identity>;

/** Stands where an attacker on the path would: it chooses anew for every connection whose certificate to show. */
async function startServer(choose: () => Identity) {
  const heard: string[] = [];
  const shownTo = new Map<unknown, Identity>();
  const heardUnder = new Set<Identity | undefined>();
  const server = createServer(
    {
      // Node calls this with the TLS socket as `this`, the same object that the request later
      // carries as `socket`; that is how a request is matched to the identity its connection was
      // shown.
      SNICallback(this: unknown, _name, done) {
        const chosen = choose();
        shownTo.set(this, chosen);
        done(null, chosen.context);
      },
    },
    async (request, response) => {
      const { method, url, headers, socket } = request;
      // Noted before the method is looked at, so even a preflight counts as having been heard.
      heardUnder.add(shownTo.get(socket));
      const said = `${method} ${url} ${headers.authorization} ${await text(request)}`.trim();
      // The Authorization header makes the browser send a preflight from another origin; it is
      // answered but kept out of the list.
      if (method !== 'OPTIONS') heard.push(said);
      // Breaks the line after the request was noted: a failure that has nothing to do with
      // certificates and must not lead to a repeat.
      if (url === '/lost' && method === 'POST') return void socket.destroy();
      response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Access-Control-Allow-Headers', 'Authorization');
      // Closing after each answer forces a new handshake for the next request, so that `choose` is
      // asked again.
      response.setHeader('Connection', 'close').setHeader('Content-Type', 'text/html').end(said);
    },
  );
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close().closeAllConnections());
  // The name matters: for a bare IP address the client sends no server name, and SNICallback would
  // not run.
  return { url: `https://localhost:${(server.address() as AddressInfo).port}`, heard, heardUnder };
}

function trustOnly(trusted: Identity | undefined): CertificateError[] {
  const asked: CertificateError[] = [];
  onTestFinished(
    trial.runtime.app.judgeCertificates(async (error) => {
      asked.push(error);
      // With nothing trusted the right side is undefined, which equals no fingerprint, so
      // everything is refused.
      return error.certificate.fingerprint === trusted?.fingerprint;
    }),
  );
  return asked;
}

function byFetch(url: string): Promise<string> {
  return fetch(new Request(url, { method: 'POST', headers: { Authorization: 'secret' }, body: 'hello' })).then(
    (response) => response.text(),
    () => 'refused',
  );
}

function byRequest(url: string): Promise<string> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest();
    // This fires after success and failure alike; a failed request has an empty text and so reads
    // as 'refused'.
    request.onloadend = () => resolve(request.responseText || 'refused');
    request.open('POST', url);
    request.setRequestHeader('Authorization', 'secret');
    request.send('hello');
  });
}

test.for([byFetch, byRequest])('%o: the first request arrives once if the judge agrees, else never', async (post) => {
  const own = identity();
  const { url, heard } = await startServer(() => own);
  const contents = await trial.freshPage();
  trustOnly(undefined);
  expect(await contents.call(post, `${url}/x`)).toBe('refused');
  await expect(contents.session.fetch(url)).rejects.toThrow('not trusted');

  const asked = trustOnly(own);
  expect(await contents.call(post, `${url}/x`)).toBe('POST /x secret hello');
  expect(await contents.call(post, `${url}/lost`)).toBe('refused');
  await contents.session.fetch(`${url}/own`);

  // The refused round left no trace, and /lost stands here once although the page saw it fail. The
  // last entry is the host's GET without an Authorization header, its empty body trimmed away.
  expect(heard).toEqual(['POST /x secret hello', 'POST /lost secret hello', 'GET /own undefined']);
  expect(asked[0]).toMatchObject({ url: `${url}/x`, certificate: { subjectName: 'Home-made' } });
  expect(asked[0]?.from).toBe(contents);
});

test('whoever shows the trusted certificate to some connections and his own to others hears nothing', async () => {
  const [own, forged] = [identity(), identity()];
  let shown = forged;
  const { url, heardUnder } = await startServer(() => shown);
  const contents = await trial.freshPage();
  // The forged one for the page's request, the real one for whoever comes to look, and the forged one again.
  const stopSwitching = contents.link.on('Security.certificateError', () => {
    shown = own;
  });
  onTestFinished(
    trial.runtime.app.judgeCertificates(async ({ certificate }) => {
      stopSwitching();
      // Switched back before the verdict is given, so the repeated request meets the forged
      // certificate although the judge has said yes.
      shown = forged;
      return certificate.fingerprint === own.fingerprint;
    }),
  );

  expect(await contents.call(byFetch, `${url}/x`)).toBe('refused');
  expect(await contents.call(byRequest, `${url}/x`)).toBe('refused');
  // Zero means that no request came through under either identity, preflights included.
  expect(heardUnder.size).toBe(0);

  trustOnly(own);
  shown = own;
  await expect.poll(() => contents.call(byFetch, `${url}/x`)).toBe('POST /x secret hello');
  expect([heardUnder.has(own), heardUnder.has(forged)]).toEqual([true, false]);
});

test('an outside page loads if the judge agrees, and otherwise fails without a way around him', async () => {
  const own = identity();
  const { url } = await startServer(() => own);
  const { contents } = await trial.runtime.windows.createView({ partition: 'outside' });
  trustOnly(undefined);
  await expect(contents.load(`${url}/page`)).rejects.toThrow('net::ERR_FAILED');
  expect(await contents.call(() => document.querySelector('#proceed-link'))).toBeNull();

  trustOnly(own);
  // The fragment stays in the browser: the server hears /page, while the page's own location still
  // ends in #part.
  await contents.load(`${url}/page#part`);
  expect(await contents.call(() => document.body.textContent + location.hash)).toBe('GET /page undefined#part');

  const other = identity();
  const linked = await startServer(() => other);
  trustOnly(other);
  // Here the page itself navigates, so the acceptance must also work without a call to `load`.
  await contents.call((url) => location.assign(url), `${linked.url}/linked`);
  await expect.poll(() => linked.heard).toContain('GET /linked undefined');
});

test('the browser remembers no certificate that the judge has forgotten by the next start', async () => {
  const own = identity();
  const { url } = await startServer(() => own);
  trustOnly(own);
  expect(await (await trial.freshPage()).call(byFetch, url)).toBe('POST / secret hello');

  await trial.restart();
  // No judge is named again after the restart, so an answer here would mean that the browser had
  // kept the acceptance.
  expect(await (await trial.freshPage()).call(byFetch, url)).toBe('refused');
});
