/*
 * Measures what attachments cost the page: drawing rows for many files, and sending one large
 * file. Each round times 10 rows, 100 rows, a plain PATCH of the large file and then the app's own
 * upload of it, one after another in the same page. The medians over the rounds become the
 * figures, so that the app is compared with a bare request to the same server.
 */
import type { Page } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import type { LocalServer } from '../../local-server';
import { attach, fileOf } from '../support/attaching';
import { openChat } from '../support/chats';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';
import { send } from '../support/writing';

const ROUNDS = 3;
const MB = 1024 * 1024;

/** From the drop to the frame after the last row. Runs inside the page. */
async function timeAttachments(count: number): Promise<number> {
  // The driver sends this function to the page as text, so it can use only its argument and what
  // the page itself has.
  const dataTransfer = new DataTransfer();
  for (let index = 0; index < count; index++) dataTransfer.items.add(new File(['Words'], `${index}.txt`));
  const place = document.querySelector('.popup--drag');
  place?.dispatchEvent(new DragEvent('dragover', { dataTransfer, bubbles: true }));
  const start = performance.now();
  place?.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }));
  while (document.querySelectorAll('.attachment-row').length < count) await new Promise(requestAnimationFrame);
  // The last rows may be found in a frame's callback, before that frame is painted. A timer puts
  // the end behind it.
  await new Promise((drawn) => setTimeout(drawn));
  const spentMs = performance.now() - start;
  // Rows left over would count for the next call: with 100 still there, a wait for 10 would end at
  // once.
  document.querySelector<HTMLElement>('.js-close-media')?.click();
  return spentMs;
}

async function timeBarePatch(page: Page, server: LocalServer, path: string): Promise<number> {
  // The input is never put into the document. It only serves to give the page a File from a path
  // on disk.
  const input = await page.evaluateHandle(() => Object.assign(document.createElement('input'), { type: 'file' }));
  await input.setInputFiles(path);
  const site = { address: server.address, token: server.issueSession(server.accounts[0].id).newToken };
  return input.evaluate(async ({ files }, { address, token }) => {
    const body = files?.[0];
    const own = { Authorization: `Bearer ${token}`, 'Tus-Resumable': '1.0.0' };
    const created = await fetch(`${address}/api/upload`, {
      method: 'POST',
      headers: { ...own, 'Upload-Length': `${body?.size}` },
    });
    const headers = { ...own, 'Upload-Offset': '0', 'Content-Type': 'application/offset+octet-stream' };
    // The upload is created before the clock starts, so only the transfer of the bytes is timed,
    // in one request from offset 0.
    const start = performance.now();
    await fetch(address + created.headers.get('Location'), { method: 'PATCH', headers, body });
    return performance.now() - start;
  }, site);
}

/** From Enter until the server has the message. */
async function measureUpload(app: RunningApp, { record }: LocalServer, path: string) {
  const line = await app.page.context().newCDPSession(app.page);
  const heapMb = async () => (await line.send('Runtime.getHeapUsage')).usedSize / MB;
  const sentCount = () => record.events.filter(({ name }) => name === 'sendMessage').length;
  await attach(app, path);
  // Evaluated from left to right: the heap is read before the clock starts, and the count is taken
  // before anything is sent.
  const [countBefore, heapBefore, start] = [sentCount(), await heapMb(), performance.now()];
  const heaps: Promise<number>[] = [];
  // Seldom, and beside the clock: each look interrupts the page.
  const sampling = setInterval(() => heaps.push(heapMb()), 200);
  await send(app);
  while (sentCount() === countBefore) await new Promise((later) => setTimeout(later, 5));
  const spentMs = performance.now() - start;
  clearInterval(sampling);
  // One last look is added, so an upload shorter than 200 ms has a sample too. With the starting
  // value among the candidates the growth cannot be negative: 80 before, then 95, 110 and 90,
  // gives 30.
  return { spentMs, grownMb: Math.max(heapBefore, ...(await Promise.all([...heaps, heapMb()]))) - heapBefore };
}

export default function measure(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    const [anna, ben] = server.accounts;
    server.knobs.write(ben.id, anna.id, 'Send it over');
    const app = await (await launch()).signIn(anna);
    await openChat(app, ben.name);
    const path = fileOf(app, 'large.bin', Buffer.alloc(150 * MB, 7));

    const rounds: Record<string, number>[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      // The properties are awaited in the order written, so no two measurements overlap.
      rounds.push({
        tenMs: await app.page.evaluate(timeAttachments, 10),
        hundredMs: await app.page.evaluate(timeAttachments, 100),
        bareMs: await timeBarePatch(app.page, server, path),
        ...(await measureUpload(app, server, path)),
      });
    }
    // A name that no round has yields NaN instead of passing for a time of zero.
    const of = (name: string) => median(rounds.map((round) => round[name] ?? Number.NaN));
    return [
      { name: '100 attachments, against 10', value: of('hundredMs'), unit: 'ms', against: of('tenMs'), limit: 12 },
      {
        name: 'Sending 150 MiB, against a bare PATCH',
        value: of('spentMs'),
        unit: 'ms',
        against: of('bareMs'),
        limit: 1.3,
      },
      { name: 'Growth of the page heap meanwhile', value: of('grownMb'), unit: 'MB', against: 30, limit: 1 },
    ];
  });
}
