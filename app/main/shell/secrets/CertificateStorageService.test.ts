/*
 * Checks how untrusted certificates are judged, how the trust file survives restarts and damage,
 * and how page storage encryption behaves, all on a host with a scripted runtime. meet plays a
 * certificate error from the main page and returns the verdict; trust answers its dialog with yes
 * and then clears the script. With no script a question comes out as a refusal, so a later true
 * means that the host remembered. Restarts carry the user data and the credential store over,
 * which the persistence tests rely on.
 */
import { readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { createDeferred } from '../../../shared/createDeferred';
import { sentTo, settle, startHost, TestHost } from '../../testing/startHost';
import { TYPES } from '../container';
import { sealText } from './sealedText';

afterEach(() => void vi.useRealTimers());

const facts = { subjectName: 'chat.example', issuerName: 'Home-made CA', validExpiry: 2_000_000_000 };
const trustFile = (host: TestHost) => join(host.userData, 'trusted-certs.bin');
const baseSecret = (host: TestHost) =>
  [...host.runtime.secrets.entries].find(([id]) => id.endsWith('/base-secret'))?.[1];

function meet(host: TestHost, url = 'https://chat.example/api', fingerprint = 'sha256/one'): Promise<boolean> {
  const certificate = { ...facts, fingerprint };
  return host.runtime.app.trusts({ url, error: 'untrusted', certificate, from: host.main.contents });
}

async function trust(host: TestHost, url?: string): Promise<void> {
  // Zero is the index of the trust button.
  host.runtime.dialogs.script.message = () => 0;
  expect(await meet(host, url)).toBe(true);
  host.runtime.dialogs.script = {};
}

describe('the question', () => {
  test('is asked once for five requests, and for one certificate at a time', async () => {
    const host = await startHost();
    const { dialogs } = host.runtime;
    const click = createDeferred<number>();
    // The first dialog stays open until click settles; the next is refused at once with button 1.
    dialogs.script.message = () => (dialogs.messages.length === 1 ? click : 1);
    const five = Array.from({ length: 5 }, () => meet(host));
    const other = meet(host, undefined, 'sha256/two');
    await settle();
    // Five requests share one question, and the other fingerprint waits its turn behind it.
    expect(dialogs.messages).toHaveLength(1);
    expect(dialogs.messages[0]?.parent).toBe(host.main);
    expect(dialogs.messages[0]).toMatchObject({
      buttons: ['Доверять', 'Отклонить'],
      detail: expect.stringContaining(
        '\n• URL: https://chat.example/api\n• Кому выдан: chat.example\n• Кем выдан: Home-made CA',
      ),
    });

    click.resolve(0);
    expect(await Promise.all([...five, other])).toEqual([true, true, true, true, true, false]);
    expect(dialogs.messages).toHaveLength(2);
  });

  test.each([
    ['rejected', undefined],
    ['whose dialog fails', () => Promise.reject(new Error('no display'))],
  ])(
    "about a certificate %s signs the page out if it is the server's, and returns only after a restart or a clear",
    async (_name, message) => {
      const host = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://chat.example' } });
      const { dialogs } = host.runtime;
      dialogs.script = { message };
      // This host is not the server in the settings, so refusing it must not sign the page out.
      expect(await meet(host, 'https://wiki.example/plan.png')).toBe(false);
      expect(sentTo(host.main, 'ipc-logout')).toEqual([]);

      // The second verdict comes from the remembered refusal: one dialog for the wiki, one for the
      // chat, and a single logout.
      expect([await meet(host), await meet(host)]).toEqual([false, false]);
      expect(dialogs.messages).toHaveLength(2);
      expect(sentTo(host.main, 'ipc-logout')).toHaveLength(1);

      host.container.get(TYPES.CertificateStorageService).clearTrustedCertificates();
      await meet(host);
      await meet(await host.restart());
      // Two from before, one after the clear and one after the restart.
      expect(dialogs.messages).toHaveLength(4);
    },
  );

  test('is asked again for another host, and every trusted host outlasts a restart', async () => {
    const first = await startHost();
    await trust(first, 'https://site.example/');
    expect(await meet(first, 'https://chat.example/')).toBe(false);
    await trust(first, 'https://files.example/');

    const host = await first.restart();
    // Trust goes by host name: the socket address differs from the trusted one in scheme and path
    // and still passes, while the refused host stays refused.
    const urls = ['wss://site.example/socket', 'https://files.example/', 'https://chat.example/'];
    expect(await Promise.all(urls.map((url) => meet(host, url)))).toEqual([true, true, false]);
  });
});

describe('the trust file', () => {
  test('is enciphered with a secret that is made once and never logged', async () => {
    const host = await startHost();
    const secret = baseSecret(host);
    await trust(host);
    // 32 random bytes written as hex give 64 characters.
    expect(secret).toMatch(/^[0-9a-f]{64}$/);
    expect(baseSecret(await host.restart())).toBe(secret);
    // Latin-1 maps each byte to one character, so a plain host name in the file would be found.
    expect(readFileSync(trustFile(host), 'latin1')).not.toContain('chat.example');
    expect(host.log()).not.toContain(secret);
  });

  test('may hold an entry without hosts, which is good for all', async () => {
    const host = await startHost();
    // facts has no hosts field; the file is sealed by hand with the host's own secret so that the
    // next start can open it.
    writeFileSync(trustFile(host), sealText(JSON.stringify({ 'sha256/one': facts }), baseSecret(host) ?? ''));
    expect(await meet(await host.restart(), 'https://any.example/')).toBe(true);
  });

  test('survives runs without the credential store, which have a list of their own', async () => {
    let host = await startHost();
    await trust(host);
    // Without the stored secret the service falls back to its built-in key, and what was trusted
    // under the secret is out of reach until the store opens again.
    host.runtime.secrets.condition = 'broken';
    host = await host.restart();
    expect(await meet(host)).toBe(false);
    await trust(host, 'https://other.example/');
    host = await host.restart();
    expect(await meet(host, 'https://other.example/')).toBe(true);

    host.runtime.secrets.condition = 'open';
    host = await host.restart();
    expect(await meet(host)).toBe(true);
    expect(await meet(await host.restart())).toBe(true);
  });

  test.each([0, 40])('cut to %i bytes is set aside, and a clear removes that too', async (length) => {
    const first = await startHost();
    await trust(first);
    truncateSync(trustFile(first), length);
    const host = await first.restart();
    const trustFiles = () => readdirSync(host.userData).filter((name) => name.startsWith('trusted-certs'));
    await trust(host);
    // The damaged file under its new name and the fresh one written by trust.
    expect(trustFiles()).toHaveLength(2);
    host.container.get(TYPES.CertificateStorageService).clearTrustedCertificates();
    expect(trustFiles()).toEqual([]);
  });
});

describe('page storage encryption', () => {
  const isAvailable = (host: TestHost) => host.page.sendSync('os-encryption-is-available');

  test('opens after a restart what it enciphered before', async () => {
    const host = await startHost();
    // The text mixes Cyrillic with a character outside the basic plane, so a slip in the encoding
    // would show.
    const enciphered = host.page.sendSync('os-encryption-encrypt', 'черновик 😀');
    expect(enciphered).toMatch(/^[\w+/]+=*$/);
    expect((await host.restart()).page.sendSync('os-encryption-decrypt', enciphered)).toBe('черновик 😀');
  });

  test.each([
    ['fails', () => JSON.parse('!')],
    ['gives back something else', () => 'garbage'],
  ])('is not offered when the trial %s', async (_name, decrypt) => {
    // Not started yet: the trial runs during start, so decrypt has to be replaced before it.
    const host = new TestHost();
    host.runtime.encryption.decrypt = decrypt;
    expect(isAvailable(await host.start())).toBe(false);
  });

  test('waits for a locked credential store however long the password takes, with no splash over its prompt', async () => {
    const first = await startHost();
    const enciphered = first.page.sendSync('os-encryption-encrypt', 'draft');
    await trust(first);
    await first.runtime.app.quit();
    vi.useFakeTimers();
    const host = first.again({ splashMs: 1500 });
    host.runtime.secrets.condition = 'locked';

    // Not awaited, because start cannot end before the prompt is answered. Ten minutes pass, far
    // beyond the 1500 ms of the splash, and no window may show.
    const started = host.start();
    await vi.advanceTimersByTimeAsync(600_000);
    expect(host.runtime.windows.all().filter(({ state }) => state.isVisible)).toEqual([]);
    expect(host.runtime.windowShowing('index.html')).toBeUndefined();
    host.runtime.secrets.answerPrompt('open');
    await started;

    expect(host.page.sendSync('os-encryption-decrypt', enciphered)).toBe('draft');
    expect(await meet(host)).toBe(true);
  });
});
