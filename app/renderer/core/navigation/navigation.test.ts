import { expect, onTestFinished, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { setServerAddress } from '../config';
import { pendingCorporateSignIn, setRedirectUrl, takeRedirectUrl } from '.';

stageEachTest({ server: 'https://im.example' });

test.each([
  ['https://im.example/docs?a=1&b=2', '#page', 'https://im.example/docs?a=1&b=2#page'],
  ['https://cloud.example/x', '#login', 'https://cloud.example/x'],
  ['https://im.example.evil.example/', '', undefined],
  ['https://im.example@evil.example/', '', undefined],
  ['blob:https://im.example/1', '', undefined],
  ['javascript:alert(1)', '', undefined],
  ['', '', undefined],
])('after sign-in, the wish for "%s%s" leads to %s', (address, hash, expected) => {
  localStorage.setItem('ls_ombra_modules', JSON.stringify([{ Url: 'https://cloud.example/files' }, { Url: 'x:y' }]));
  setRedirectUrl({ search: `?redirectUrl=${address}`, hash });
  expect([takeRedirectUrl(), takeRedirectUrl()]).toEqual([expected, undefined]);
});

test('a corporate sign-in admits one result, within ten minutes and on the same server', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { begin, finish } = pendingCorporateSignIn;

  begin();
  vi.advanceTimersByTime(600_000);
  expect([finish(), finish()]).toEqual([true, false]);

  begin();
  vi.advanceTimersByTime(600_001);
  expect(finish()).toBe(false);

  begin();
  setServerAddress('https://other.example');
  expect(finish()).toBe(false);
});
