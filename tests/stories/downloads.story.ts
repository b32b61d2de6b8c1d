import { onTestFinished } from 'vitest';
import { expect, type RunningApp, test } from '../support';
import { acceptSaving } from '../support/acceptSaving';
import { OutsidePage } from '../support/OutsidePage';
import { startSampleSuite } from '../support/sampleSuite';

test.scoped({ reusesPrograms: true });

const noticesOf = (app: RunningApp) =>
  app.inHost(({ desktop }) => desktop.notices.map(({ notice }) => `${notice.title}: ${notice.body}`));

function clickLink(app: RunningApp, link: { href: string; download?: string; target?: string }): Promise<void> {
  return app.page.evaluate((attributes) => Object.assign(document.createElement('a'), attributes).click(), link);
}

test("a file's link is saved twice without replacing anything, and no browser opens", async ({ anna, server }) => {
  const saved = await acceptSaving(anna);
  const href = `${server.address}${server.knobs.addFile('r', 'Figures').path}##isfile##report.pdf`;

  await clickLink(anna, { href, download: 'report.pdf' });
  await expect.poll(() => noticesOf(anna)).toEqual(['File download complete: report.pdf']);
  await clickLink(anna, { href, target: '_blank' });
  await expect.poll(() => noticesOf(anna)).toHaveLength(2);
  // The queue keeps its order: a click that counted twice would show before this one.
  await clickLink(anna, { href: href.replace('report.pdf', 'last'), download: 'last', target: '_blank' });
  await expect.poll(() => noticesOf(anna)).toContain('File download complete: last');

  expect(saved()).toEqual({ 'report.pdf': 'Figures', 'report(1).pdf': 'Figures', last: 'Figures' });
  expect(await anna.inHost(({ desktop }) => desktop.opened)).toEqual([]);
  expect(anna.page.url()).toContain('#chats');
});

test('a relative link is saved once, under a name that leads nowhere else', async ({ launch, server }) => {
  const app = await launch();
  const saved = await acceptSaving(app);
  const { path } = server.knobs.addFile('r', 'Figures');
  for (const [index, name] of ['../../100% a.pdf', 'b.pdf'].entries()) {
    await clickLink(app, { href: `${path}##isfile##${name}`, download: '' });
    await expect.poll(async () => (await noticesOf(app)).length).toBeGreaterThan(index);
  }
  await expect.poll(saved).toEqual({ '100% a.pdf': 'Figures', 'b.pdf': 'Figures' });
});

test('a download shows its band; cut, it leaves neither band nor file, and the next succeeds', async ({
  anna,
  server,
}) => {
  const saved = await acceptSaving(anna);
  // The browser reads a kilobyte before it gives anything on.
  const content = 'Data'.repeat(1000);
  const href = `${server.address}${server.knobs.addFile('r', content).path}##isfile##report.pdf`;
  const band = () => anna.page.locator('.title-bar .progress-bar').evaluate((bar) => bar.style.width);

  server.knobs.spoilNextFile('silent');
  await clickLink(anna, { href });
  await expect.poll(band).toBe('50%');
  server.knobs.cutLine();
  await expect.poll(band).toBe('0%');
  expect([saved(), await noticesOf(anna)]).toEqual([{}, []]);

  server.knobs.restoreLine();
  await clickLink(anna, { href });
  await expect.poll(saved).toEqual({ 'report.pdf': content });
});

test('a file that the page made is saved under its name, though its address is revoked at once', async ({ launch }) => {
  const app = await launch();
  const saved = await acceptSaving(app);
  await app.page.evaluate(() => {
    const href = URL.createObjectURL(new Blob(['Вызов, 5 мин'], { type: 'text/csv;a="1,2"' }));
    Object.assign(document.createElement('a'), { href, download: 'call report.csv' }).click();
    URL.revokeObjectURL(href);
  });
  await expect.poll(() => noticesOf(app)).toEqual(['File download complete: call report.csv']);
  expect(saved()).toEqual({ 'call report.csv': 'Вызов, 5 мин' });
});

test("a module's files are saved once, with its own logins, also those that its page makes", async ({ anna }) => {
  const saved = await acceptSaving(anna);
  const suite = await startSampleSuite(anna);
  onTestFinished(suite.close);
  await suite.choose('Ombra');
  const files = new OutsidePage(anna, suite.url);
  for (const [count, link] of ['Save figures', 'Figures', 'Notes', 'Hours'].entries()) {
    await files.click(link);
    await expect.poll(async () => (await noticesOf(anna)).length).toBeGreaterThan(count);
  }
  expect(saved()).toEqual({
    'figures.pdf': 'Figures',
    'figures(1).pdf': 'Figures',
    'notes.txt': 'Notes',
    'hours.csv': 'Anna;5',
  });
  expect(anna.log()).not.toContain('Anna;5');
});
