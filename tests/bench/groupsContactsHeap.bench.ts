/*
 * Measures how much heap a long contact list adds while it is scrolled to its end, and how many
 * rows the page holds meanwhile. The account is filled before the app starts, and the server's
 * record of requests, not the page, tells when the last part of the list has been answered.
 */
import type { Figure } from '../../app/shared/Figure';
import { heapMb } from '../support/heapMb';
import { World } from '../support/World';

const LAST_PAGE = 200;

export default function measureContactsHeap(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    server.knobs.addLargeAccount();
    const app = await (await launch()).signIn(server.accounts[0]);
    const rows = app.page.locator('.js-contacts > li');
    const show = (name: string) => app.page.getByRole('link', { name }).click();
    await show('Contacts');
    await rows.first().waitFor();

    const beforeMb = await heapMb(app);
    let mostRows = 0;
    // A request counts only once it has a status, so the loop goes on until page 200 is answered.
    // Every turn scrolls to the present end, which moves down as contacts arrive.
    while (!server.record.requests.some(({ path, status }) => status && path.endsWith(`/user/list/${LAST_PAGE}`))) {
      await app.page.locator('.contacts .js-scroll').evaluate((list) => void list.scrollTo(0, list.scrollHeight));
      mostRows = Math.max(mostRows, await rows.count());
    }
    const addedMb = (await heapMb(app)) - beforeMb;
    // Going away and back gives a freshly opened list again, the state in which the baseline was
    // read.
    await show('Chats');
    await show('Contacts');
    await rows.first().waitFor();
    return [
      { name: 'Heap that 10,000 contacts add', value: addedMb, unit: 'MB', against: 40, limit: 1 },
      { name: 'Rows in the page meanwhile', value: mostRows, unit: 'rows', against: 80, limit: 1 },
      { name: 'Heap after leaving them, against before', value: await heapMb(app), unit: 'MB', against: beforeMb },
    ];
  });
}
