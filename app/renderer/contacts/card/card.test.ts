/*
 * Checks the contact popup in a browser page: what it lists, when it offers a call and how it
 * closes. One parsed card serves the whole set, and before each test the user and the telephony
 * are put back to a state that allows calls.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { parseVcard } from '../../core/helpers';
import { recordCalls, stageEachTest, visibleLines } from '../../testing';
import { ContactDetailsModalView } from './ContactDetailsModalView';
import { openContactDetails } from './openContactDetails';

const stage = stageEachTest();
const MARKUP = '<img src=x onerror=alert(1)>';
/**
 * The order of types matters: HOME;WORK is expected to read 'Work' and WORK;HOME 'Home', so the
 * type written last names the row. The second phone has no type and gets the general label.
 */
const vcard = parseVcard(
  [
    'VERSION:2.1',
    `FN:${MARKUP}`,
    'TEL;HOME;WORK:+7 912 345-67-89',
    'TEL:1234567',
    'EMAIL;WORK;HOME:jo@example.org?bcc=spy@example.org&body=x',
  ].join('\n'),
);
const dialog = page.getByRole('dialog');
const callButtons = () => page.getByRole('button', { name: 'Call', exact: true }).elements();
const open = (close?: () => void) => stage.show(new ContactDetailsModalView({ vcard, close }));

beforeEach(() => {
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
});

test('lists phones and mails as plain text, once for a double click, and a mail link takes no parameters', async () => {
  // Both calls are under way before the popup's module has loaded, so the second has to find the
  // popup that the first one opened.
  await Promise.all([openContactDetails({ vcard }), openContactDetails({ vcard })]);
  expect(visibleLines(dialog.element() as HTMLElement).slice(1, -1)).toEqual([
    ...['Name', MARKUP, 'Work phone number', '+7 (912) 345-67-89', 'Phone number', '1234567'],
    ...['Home email', 'jo@example.org?bcc=spy@example.org&body=x'],
  ]);
  // The first @ stays readable while the later one is %40, and ?, = and & are encoded too, so the
  // mail program sees one long address without parameters.
  expect((page.getByRole('link').element() as HTMLAnchorElement).href).toBe(
    'mailto:jo@example.org%3Fbcc%3Dspy%40example.org%26body%3Dx',
  );
  await page.getByRole('button', { name: 'Close' }).click();
  expect(dialog.query()).toBeNull();
});

test('calls the whole number only, and makes way for the call', async () => {
  const calls = recordCalls(stage);
  open();
  // Two phones but one button: 1234567 is not dialable.
  expect(callButtons()).toHaveLength(1);
  await userEvent.click(callButtons()[0] as Element);
  const digits = '79123456789';
  expect(calls.asked).toEqual([
    { userInitiate: 'anna', typeUnion: 0, targetID: digits, name: digits, isExternal: true, typeMedia: 1 },
  ]);
  expect(dialog.query()).toBeNull();
  // With a call ringing, the button is still drawn but disabled.
  calls.ring('3-team');
  open();
  expect(callButtons()[0]).toHaveProperty('disabled', true);
});

// The columns after the name are available, enabled and user type; each row differs from the
// working setup 1, 1, 1 in one value.
test.each([
  ['without telephony', 1, 0, 1],
  ['where telephony is enabled but not available', 0, 1, 1],
  ['to a guest', 1, 1, 4],
])('offers no call %s', (_name, available, enabled, type) => {
  appStateManager.setTelephony({ name: 'telephony', available, enabled });
  loginUserManager.setUser({ _id: 'anna', type });
  open();
  expect(callButtons()).toEqual([]);
});

test.each(['Escape', 'an answered call'])('closes on %s and hands the focus to the message field', async (cause) => {
  const conference = recordCalls(stage).add('3-team');
  const [close, focus] = [vi.fn(), vi.fn()];
  eventBus.on(APP_EVENTS.FOCUS_TEXTAREA, focus);
  open(close);
  if (cause === 'Escape') await userEvent.keyboard('{Escape}');
  else conference.set({ active: true });
  // Either way of closing has to run the callback and ask for the focus exactly once.
  expect([dialog.query(), close.mock.calls.length, focus.mock.calls.length]).toEqual([null, 1, 1]);
});
