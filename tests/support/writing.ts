import type { Locator } from 'playwright';
import { messageRow } from './history';
import type { RunningApp } from './RunningApp';

/** The field of the open chat's composer. */
export function messageField(app: RunningApp): Locator {
  return app.page.getByRole('textbox', { name: /^(Type your message|Введите текст)/ });
}

/** Key by key, behind what the field already holds. */
export async function type(app: RunningApp, text: string): Promise<void> {
  await messageField(app).press('Control+End');
  await messageField(app).pressSequentially(text);
}

/** Sends this text, in place of what the field holds. Without a text, sends the composer's content as it is. */
export async function send(app: RunningApp, text?: string): Promise<void> {
  if (text !== undefined) await messageField(app).fill(text);
  await messageField(app).press('Enter');
}

/** Replies, edits and forwards begin in the menu of the last message with this text. */
export async function beginWithMessage(app: RunningApp, text: string, item: string): Promise<void> {
  await messageRow(app, text).last().getByText(text).last().click({ button: 'right' });
  await app.page.locator('#context-menu-wrapper').getByRole('menuitem', { name: item, exact: true }).click();
}
