/*
 * Checks what is read from user agents and how an attempt to open a link ends. The user agent
 * cases compare the provider and the plain function with one expected row. The link cases run on
 * fake timers and a mocked location, so no real waiting or navigation takes place. Clock, mocks
 * and the faked hidden property are shared, so they are put back after each case.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { DeeplinkHandler, Device, DeviceTypeProvider } from '.';
import { isMobileUserAgent } from './parseUserAgent';

const engine = 'AppleWebKit/537.36 (KHTML, like Gecko)';
const DESKTOP = `Mozilla/5.0 (X11; Linux x86_64) ${engine} HeadlessChrome/140.0.0.0 Safari/537.36`;
const PHONE = `Mozilla/5.0 (Linux; Android 14; K) ${engine} Chrome/140.0.0.0 Mobile Safari/537.36`;
const IPHONE = `Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) ${engine} Version/17.0 Mobile/15E148 Safari/604.1`;

test.each([
  [DESKTOP, 'Desktop', 'Linux', 'chrome', false],
  ['Mozilla/5.0 (Windows NT 10.0; rv:130.0) Gecko/20100101 Firefox/130.0', 'Desktop', 'Windows', 'firefox', false],
  [`Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) ${engine} Safari/605.1`, 'Desktop', 'Mac OS X', 'safari', false],
  [PHONE, 'Mobile', 'Android', 'chrome', true],
  [PHONE.replace(' Mobile', ''), 'Tablet', 'Android', 'chrome', true],
  [IPHONE, 'Mobile', 'iOS', 'safari', true],
  ['', '', '', '', false],
])('tells device, system and browser of "%s"', (userAgent, ...expected) => {
  const facts = new DeviceTypeProvider({}, userAgent);
  expect([facts.device.type, facts.os.family, facts.getBrowserFamily(), isMobileUserAgent(userAgent)]).toEqual(
    expected,
  );
});

describe('opening a link in an app', () => {
  const assign = vi.fn();
  const fallback = vi.fn();
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.resetAllMocks();
    // The faked value is the document's own property and covers the inherited one; deleting it
    // uncovers the real one.
    Reflect.deleteProperty(document, 'hidden');
  });

  // The second column is when the fallback is due for a delay of 2000 ms: Chrome waits just that,
  // while Safari counts (2000 + 1000) / 10 = 300 steps of 10 ms.
  test.each([
    [PHONE, 2000, Device.Android],
    [IPHONE, 3000, Device.Ios],
  ])('falls back once when no app takes over (%#)', (userAgent, afterMs, device) => {
    const handler = new DeeplinkHandler(userAgent, { assign });
    handler.open('app://link', fallback, 2000);
    handler.open('app://link', fallback, 2000);

    vi.advanceTimersByTime(afterMs - 1);
    expect(fallback).not.toHaveBeenCalled();
    vi.runAllTimers();

    expect(assign).toHaveBeenCalledExactlyOnceWith('app://link');
    expect(fallback).toHaveBeenCalledExactlyOnceWith(device);
    expect(handler.isRunning).toBe(false);
  });

  test('does not fall back when the page was hidden, even if it is back in time', () => {
    new DeeplinkHandler(PHONE, { assign }).open('app://link', fallback);
    // The first event ends the wait, so the return to visible no longer matters.
    for (const value of [true, false]) {
      Object.defineProperty(document, 'hidden', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }
    vi.runAllTimers();
    expect(fallback).not.toHaveBeenCalled();
  });

  test('does not fall back when the page was suspended', () => {
    new DeeplinkHandler(IPHONE, { assign }).open('app://link', fallback);
    // Moves the clock without firing timers, as after a suspension: the 250 steps then end 7500 ms
    // after the start, above the limit of 3000.
    vi.setSystemTime(Date.now() + 5000);
    vi.runAllTimers();
    expect(fallback).not.toHaveBeenCalled();
  });
});
