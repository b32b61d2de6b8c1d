/*
 * Lets browser tests read and operate the chat list by chat name, and prepares a signed-in session
 * before each test. The readers query the document anew on each call, so they can be polled while
 * the list changes.
 */
import { page } from '@vitest/browser/context';
import { beforeEach, expect } from 'vitest';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { type ServerStage, stageWithServerEachTest } from '../../testing';

export const rows = () => [...document.querySelectorAll<HTMLElement>('.js-rows > li')];
const nameOf = (row: HTMLElement) => row.querySelector('.js-chat-name')?.textContent;
export const names = () => rows().map(nameOf);
export const activeNames = () =>
  rows()
    .filter((row) => row.ariaCurrent)
    .map(nameOf);
export const rowElement = (name: string) => rows().find((row) => nameOf(row) === name) as HTMLElement;
/**
 * The first callback still runs before its frame is painted; the second runs after that.
 */
export const nextFrame = () => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));

/**
 * Waits for the name first, because `rowElement` returns `undefined` for a missing row in spite of
 * its type.
 */
export async function row(name: string) {
  await expect.poll(names).toContain(name);
  return page.elementLocator(rowElement(name));
}

export async function choose(name: string, item: string): Promise<void> {
  await (await row(name)).click({ button: 'right' });
  await page.getByRole('menuitem', { name: item, exact: true }).click();
}

/** Anna is signed in, and her socket too. */
export function chatsStageEachTest({ hasSamples = false } = {}): ServerStage {
  const stage = stageWithServerEachTest();
  beforeEach(async () => {
    // Before the socket is there, which would hear of every sample message.
    if (hasSamples) await stage.server.knobs.addSamples();
    await stage.signIn();
    runServerVersion('1.11.0');
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    // Signing in does not wait for the socket, so the test starts only once the server's latest
    // connection has a user.
    await expect.poll(async () => (await stage.server.record()).connections.at(-1)?.userId).toBeDefined();
  });
  return stage;
}
