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
