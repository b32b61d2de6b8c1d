import type { Locator } from 'playwright';
import type { LocalServer } from '../../local-server';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import type { RunningApp } from '../support/RunningApp';
import { refusePosition } from '../support/refusePosition';
import { messageField } from '../support/writing';

export const DIALOGS_CHAT = 'Weekly sync';
const TEXT = 'The plan is ready.';

/** Lays what the dialogs need into a group that Anna administers, which then tops her list with the chat with Ben. */
export function prepareDialogs({ knobs, roomId, accounts: [anna, ben] }: LocalServer): void {
  const roomID = `3-${roomId}`;
  knobs.openSuiteTo(anna.id);
  knobs.write(ben.id, anna.id, 'Have you seen the plan?');
  for (const kind of ['photo', 'video', 'contact'] as const) knobs.sendSample(ben.id, roomID, kind);
  knobs.write(ben.id, roomID, TEXT);
}

/** Opens that group. Gives the way to open and close each dialog of the page once. */
export async function everyDialog(app: RunningApp): Promise<() => Promise<void>> {
  const { page } = app;
  await refusePosition(app);
  // Wide enough for the info panel, where some dialogs begin.
  await page.setViewportSize({ width: 1400, height: 900 });
  await openChat(app, DIALOGS_CHAT);
  await openInfoPanel(app);

  const item = (name: string) => page.getByRole('menuitem', { name, exact: true });
  const inMessages = (role: 'link' | 'button', name: string) => messageRow(app, '').getByRole(role, { name }).first();
  /** Without the pointer's way there, which would take longer than the dialogs. */
  async function click(...targets: (Locator | string)[]) {
    for (const target of targets) {
      await (typeof target === 'string' ? page.locator(target).first() : target).dispatchEvent('click');
    }
  }
  const openMenuOf = (target: Locator) => target.dispatchEvent('contextmenu');
  const chooseBelow = async (parent: string, name: string) => {
    await item(parent).press('ArrowRight');
    await click(item(name));
  };
  const text = messageRow(app, TEXT).getByText(TEXT);
  const ways = [
    () => click('.js-user-profile', '.js-settings'),
    () => click('.js-user-profile', '.js-mood'),
    () => click('.js-create'),
    () => click('.js-room-edit'),
    () => click('.js-room-leave'),
    () => click('.js-room-delete'),
    () => click('.dialog .js-user-icon'),
    () => click(inMessages('link', 'Photo')),
    () => click(inMessages('link', 'Video')),
    () => click('.dialog .js-show-contact-details'),
    () => openMenuOf(text).then(() => click(item('Pin'))),
    () => openMenuOf(text).then(() => click(item('Delete'))),
    () => click('.js-message-attachment', item('Location')),
    () => click('.js-message-attachment').then(() => chooseBelow('Document for collaboration', 'Create a table')),
    () => openMenuOf(messageField(app)).then(() => chooseBelow('Formatting', 'Add link')),
  ];

  return async () => {
    for (const open of ways) {
      await open();
      const dialog = page.getByRole('dialog').first();
      await dialog.waitFor();
      await page.keyboard.press('Escape');
      await dialog.waitFor({ state: 'detached' });
    }
  };
}
