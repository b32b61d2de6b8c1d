/*
 * Closes a window by a dispatched `beforeunload` and checks what goes out through the channel. A
 * row holds the window's name, the stored outcome, the expected messages and the number of
 * closings.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { appStateManager } from '../core/app-state';
import { broadcastChannelManager } from '../core/storage';
import { stageEachTest } from '../testing';
import { startWindowChannel } from './startWindowChannel';

stageEachTest();

// False is an outcome as much as true, so only null sends the message. A window of another name
// gets no listener, hence 0 closings.
test.each([
  ['signin-by-ombra-2024', null, [['The window was closed']], 1],
  ['signin-by-ombra-2024', true, [], 1],
  ['signin-by-ombra-2024', false, [], 1],
  ['', null, [], 0],
])('the window "%s" that closes with the outcome %s says %j', (name, isSuccess, messages, closings) => {
  // The real channel would reach the other test files.
  vi.spyOn(broadcastChannelManager, 'init').mockReturnValue();
  const send = vi.spyOn(broadcastChannelManager, 'sendContextMessage').mockReturnValue();
  const close = vi.spyOn(broadcastChannelManager, 'closeContext').mockReturnValue();
  vi.spyOn(window, 'name', 'get').mockReturnValue(name);
  onTestFinished(() => void vi.restoreAllMocks());
  startWindowChannel();
  // Set after the start, because the outcome is read when the window closes.
  appStateManager.setOAuthNerloOmbraInfo(isSuccess);

  dispatchEvent(new Event('beforeunload'));

  expect(send.mock.calls).toEqual(messages);
  expect(close).toHaveBeenCalledTimes(closings);
});
