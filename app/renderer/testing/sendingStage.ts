/*
 * Prepares a connected page with a group chat open, for tests of sending. Messages can be followed
 * from both ends: the server's record shows what has arrived there, and the bus shows what the
 * page tells itself. The hook signs in, sets the open chat, raises the login event and waits for
 * the socket before it replaces the timeouts.
 */
import { afterEach, beforeEach, expect, type MockInstance, vi } from 'vitest';
import { socketIOManager } from '../connection/socket';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, type BusEvents, type EventName, eventBus } from '../core/bus';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import type { OutgoingMessage } from '../message-actions';
import { type MessageAttributes, MessageModel } from '../records/messages';
import { type ServerStage, stageWithServerEachTest } from './stageWithServerEachTest';
import { watchReload } from './watchReload';

type MessagePayload = OutgoingMessage['socket'];

interface SendingStage extends ServerStage {
  /** The open chat: a group with Ben. */
  roomID: string;
  reload: MockInstance;
  /** Every "sendMessage" that has reached the server. */
  payloads(): Promise<MessagePayload[]>;
  hearFromBen(text: string): Promise<MessageModel>;
  /** Fills with the records that the bus event carries from now on. */
  hear(event: EventName<BusEvents>): MessageAttributes[];
}

/**
 * With `false` it waits for the opposite, that the socket is no longer logged in.
 */
export const untilLoggedIn = (isLoggedIn = true) => expect.poll(() => socketIOManager.isLoginned).toBe(isLoggedIn);

/** Anna, signed in and connected. Timeouts run by themselves, and can be moved on with `vi.advanceTimersByTime`. */
export function sendingStageEachTest(): SendingStage {
  const stage = stageWithServerEachTest() as SendingStage;
  stage.payloads = async () =>
    (await stage.server.record()).events
      .filter(({ name }) => name === 'sendMessage')
      .map(({ payload }) => payload as MessagePayload);
  stage.hearFromBen = async (text) => {
    const { knobs, accounts } = stage.server;
    // The second account writes. The record is made here from the server's answer, so it is
    // another object than one the page may build for the same message.
    return new MessageModel((await knobs.write(accounts[1].id, stage.roomID, text)) as MessageAttributes);
  };
  stage.hear = (event) => {
    // Handed out while still empty and filled by later events, so keep the reference. Of each
    // event only the first argument is noted. The listener goes when the closing stage clears the
    // bus.
    const heard: MessageAttributes[] = [];
    eventBus.on(event, (...payload: unknown[]) => heard.push(payload[0] as MessageAttributes));
    return heard;
  };
  beforeEach(async () => {
    await stage.signIn();
    runServerVersion('1.11.0');
    stage.roomID = `3-${stage.server.roomId}`;
    appStateManager.updateCurrentChatID(stage.roomID);
    stage.reload = watchReload();
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    await untilLoggedIn();
    // Comes after the login: timeouts set before this line stay real, and `advanceTimersByTime`
    // does not move them. Intervals and `Date` are left alone.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  return stage;
}

/**
 * Changes both the property and the event, for code that reads one or listens to the other. The
 * property keeps its value until the mocks are restored after the test.
 */
export function setOnline(isOnline: boolean): void {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
  window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
}

export async function pictureFile(width: number, height: number, name = 'view.jpg', type = 'image/jpeg') {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')?.fillRect(0, 0, width, height);
  // An empty `type` gives PNG bytes in a file that names no type, so a test can offer a picture
  // whose kind is not declared.
  return new File([await canvas.convertToBlob({ type: type || 'image/png' })], name, { type });
}

/**
 * Fetching a revoked blob address rejects, while a live one resolves.
 */
export const isRevoked = (address = '') =>
  fetch(address).then(
    () => false,
    () => true,
  );
