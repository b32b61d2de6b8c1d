/*
 * Measures what stays in the page's heap after many changes of section and many searches, and then
 * what a long list of chats adds. All of it runs in one app with the large account. The repeated
 * steps come first, while the list is still short, so that their growth is not mixed with that of
 * the loaded chats.
 */
import type { Figure } from '../../app/shared/Figure';
import { chatRows } from '../support/chats';
import { dataInHeapMb, heapMb } from '../support/heapMb';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';

const REPEATS = 50;
const LAST_PAGE = 101;

/**
 * Ends with the chats shown, as it began, so that it can be repeated; `search` does the same.
 */
async function changeSection(app: RunningApp): Promise<void> {
  await app.page.getByRole('link', { name: 'Contacts' }).click();
  await app.page.getByRole('link', { name: 'Chats' }).click();
  await chatRows(app).first().waitFor();
}

async function search(app: RunningApp): Promise<void> {
  await app.page.getByRole('searchbox').fill('benj');
  await app.sees('Login: benjamin');
  await app.page.getByRole('searchbox').press('Escape');
  await chatRows(app).first().waitFor();
}

/** The first rounds load and compile code, which stays. */
async function growthOver(app: RunningApp, name: string, step: (app: RunningApp) => Promise<void>): Promise<Figure> {
  for (let round = 0; round < 10; round++) await step(app);
  const session = await app.page.context().newCDPSession(app.page);
  const against = await dataInHeapMb(session);
  // The first measurement lies behind the ten warming rounds, so only what these 50 add makes the
  // difference.
  for (let round = 0; round < REPEATS; round++) await step(app);
  return {
    name: `Heap without compiled code after ${REPEATS} ${name}, against before`,
    value: await dataInHeapMb(session),
    unit: 'MB',
    against,
    limit: 1.05,
  };
}

export default function measureChatsHeap(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    server.knobs.addLargeAccount();
    const app = await (await launch()).signIn(server.accounts[0]);
    const growths = [
      await growthOver(app, 'changes of section', changeSection),
      await growthOver(app, 'searches', search),
    ];

    const beforeMb = await heapMb(app);
    const list = app.page.locator('.contacts .js-scroll');
    // The server's record tells when the last page has been loaded. A request without a status has
    // not been answered yet and does not count. Each round scrolls to the end as it is then, which
    // moves down with each page.
    while (!server.record.requests.some(({ path, status }) => status && path.endsWith(`/history/${LAST_PAGE}`))) {
      await list.evaluate((scroller) => void scroller.scrollTo(0, scroller.scrollHeight));
    }
    const value = (await heapMb(app)) - beforeMb;
    return [{ name: 'Heap that 5,000 chats add', value, unit: 'MB', against: 30, limit: 1 }, ...growths];
  });
}
