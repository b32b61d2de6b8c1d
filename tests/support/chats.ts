/*
 * Finds a chat's row in the list by its exact name, and clicks it to open the chat or its menu.
 * Both actions scroll the row into existence first, then use a locator that is resolved anew at
 * each step.
 */
import type { Locator } from 'playwright';
import type { RunningApp } from './RunningApp';

/** The rows that are drawn, from the top. */
export function chatRows(app: RunningApp): Locator {
  return app.page
    .getByRole('list', { name: 'Chats' })
    .or(app.page.getByRole('list', { name: 'Чаты' }))
    .getByRole('listitem');
}

export function chatRow(app: RunningApp, name: string): Locator {
  // An exact match, so "Ann" does not also find "Anna".
  return chatRows(app).filter({
    has: app.page.locator('.js-chat-name').and(app.page.getByText(name, { exact: true })),
  });
}

/** Only rows near the view exist: this scrolls through the list until the chat's is there. */
export async function findChatRow(app: RunningApp, name: string): Promise<Locator> {
  await chatRows(app).first().waitFor();
  await app.page.waitForFunction((wanted) => {
    const list = document.querySelector('.contacts .js-scroll');
    if (!list) return false;
    if ([...list.querySelectorAll('.js-chat-name')].some(({ textContent }) => textContent === wanted)) return true;
    const isAtEnd = list.scrollTop + list.clientHeight >= list.scrollHeight - 1;
    // Moves one view down per poll and from the end back to the top, but stays at the end while
    // something there is busy. With a view of 600 in 1000, the top goes 0, 400, 0.
    if (!isAtEnd || !list.querySelector('[aria-busy]'))
      list.scrollTop = isAtEnd ? 0 : list.scrollTop + list.clientHeight;
    list.dispatchEvent(new Event('scroll'));
    return false;
  }, name);
  return chatRow(app, name);
}

export async function openChat(app: RunningApp, name: string): Promise<void> {
  const row = await findChatRow(app, name);
  await row.click();
  // The click alone does not prove that the chat is open; the same row must become the current
  // one.
  await row.and(app.page.locator('[aria-current]')).waitFor();
}

export async function chooseInChatMenu(app: RunningApp, name: string, item: string): Promise<void> {
  await (await findChatRow(app, name)).click({ button: 'right' });
  await app.page.getByRole('menuitem', { name: item, exact: true }).click();
}
