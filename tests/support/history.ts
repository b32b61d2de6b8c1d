import type { Locator } from 'playwright';
import type { RunningApp } from './RunningApp';

/** The scrolling list of the open chat. */
export function historyOf(app: RunningApp): Locator {
  return app.page.locator('.dialog-chat');
}

/** The rows of the open chat that hold this text. Only those within a few screens of the view are in the page. */
export function messageRow(app: RunningApp, text: string | RegExp): Locator {
  return historyOf(app).locator('.message[id]').filter({ hasText: text });
}

/** Scrolls up, page by page, until the message is in sight. */
export async function scrollUpTo(app: RunningApp, text: string | RegExp): Promise<Locator> {
  const row = messageRow(app, text).last();
  for (let step = 0; step < 300 && (await row.count()) === 0; step++) {
    await historyOf(app).evaluate(async (list) => {
      list.scrollTop -= 1000;
      await new Promise(requestAnimationFrame);
    });
  }
  await row.scrollIntoViewIfNeeded();
  return row;
}
