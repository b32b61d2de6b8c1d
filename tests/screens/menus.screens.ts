import { LANGUAGES } from '../../app/shared/records';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  for (const language of LANGUAGES) {
    const { page } = await (await launch({ settings: { APP_LANGUAGE: language } })).signIn(server.accounts[0]);
    for (const [index, name] of ['file', 'edit', 'language', 'support'].entries()) {
      await page.setViewportSize({ width: 800, height: 650 });
      await page.locator('.title-menu__button').nth(index).click();
      await page.keyboard.press('ArrowDown');
      // A change of the window's size would close the list.
      await shoot(`menu-${name}-${language.code}`, page, { isFixedSize: true });
      await page.keyboard.press('Escape');
    }
  }
}) satisfies Screens;
