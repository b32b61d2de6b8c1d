import { expect as expectPage } from 'playwright/test';
import { expect, type RunningApp, test } from '../support';
import { PATIENCE_MS } from '../support/RunningApp';

/** The width of the picture that chat areas are given, once it has really loaded. */
function chatPictureWidth({ page }: RunningApp): Promise<number> {
  return page.evaluate(async () => {
    const picture = new Image();
    picture.src = document.documentElement.style.getPropertyValue('--chat-bg-image').slice(5, -2);
    await picture.decode();
    return picture.naturalWidth;
  });
}

test('the stored theme and chat picture are there after a restart, for the host too', async ({ anna }) => {
  const gui = {
    theme: { value: 'dark' },
    themeBackground: { type: 'default', background: 'assets/images/option_2.png' },
  };
  await anna.page.evaluate((text) => localStorage.setItem('ls_settings', text), JSON.stringify({ gui }));
  await anna.restart();

  await expectPage(anna.page.locator('html')).toHaveAttribute('data-theme', 'dark', { timeout: PATIENCE_MS });
  expect(await chatPictureWidth(anna)).toBeGreaterThan(0);
  const hostTheme = 'hostBridge.ipc.sendSync("persistent-storage-get-value", "APP_THEME")';
  expect(await anna.page.evaluate(hostTheme)).toBe('dark');
});

test('an uploaded picture too large for a style value is shown after a restart', async ({ anna }) => {
  const gui = { themeBackground: { type: 'loaded', background: 'photo' } };
  await anna.page.evaluate(async (settings) => {
    localStorage.setItem('ls_settings', settings);
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="77" height="9">${' '.repeat(5_000_000)}</svg>`;
    const opening = indexedDB.open('resources', 1);
    await new Promise((resolve) => {
      opening.onupgradeneeded = () =>
        opening.result
          .createObjectStore('pictures', { keyPath: 'key', autoIncrement: true })
          .add({ map: 'backgroundTheme', id: 'photo', source: `data:image/svg+xml;base64,${btoa(drawing)}` });
      opening.onsuccess = resolve;
    });
    opening.result.close();
  }, JSON.stringify({ gui }));
  await anna.restart();

  await expectPage.poll(() => chatPictureWidth(anna).catch(() => 0), { timeout: PATIENCE_MS }).toBe(77);
});
