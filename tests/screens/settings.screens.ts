import type { Page } from 'playwright';
import { LANGUAGES } from '../../app/shared/records';
import type { Screens } from '../support/Screens';

async function openSettings(page: Page): Promise<void> {
  await page.locator('.js-user-profile').click();
  await page.locator('.js-settings').click();
}

const openSection = (page: Page, name: string) =>
  page.locator('.settings-menu-list__item').filter({ hasText: name }).click();

export default (async ({ launch, server, shoot }) => {
  const { page } = await (await launch({ hasDevices: true })).signIn(server.accounts[0]);
  await openSettings(page);
  await openSection(page, 'Sound and video');
  await page.locator('.settings-list__video[data-state="play"]').waitFor();
  await shoot('settings-media', page);
  await page.locator('.settings-list').evaluate((list) => list.scrollTo(0, list.scrollHeight));
  await shoot('settings-sound', page, { isFixedSize: true });

  const sections = {
    profile: ['Профиль', 'Profile'],
    interface: ['Интерфейс', 'Interface'],
    localization: ['Локализация', 'Localization'],
    privacy: ['Конфиденциальность', 'Privacy'],
    system: ['Системные настройки', 'System settings'],
  };
  for (const [index, APP_LANGUAGE] of LANGUAGES.entries()) {
    const { page } = await (await launch({ settings: { APP_LANGUAGE } })).signIn(server.accounts[0]);
    await openSettings(page);
    for (const [name, titles] of Object.entries(sections)) {
      await openSection(page, titles[index] ?? '');
      await page.waitForFunction(() => !document.querySelector('.badge-settings__preview[hidden]'));
      await shoot(`settings-${name}-${APP_LANGUAGE.code}`, page);
      // From the last one, because each hides itself.
      const forms = (await page.locator('.settings-list__edit-button:visible').all()).reverse();
      if (forms.length === 0) continue;
      for (const form of forms) await form.click();
      await shoot(`settings-${name}-forms-${APP_LANGUAGE.code}`, page, { isFixedSize: true });
    }
  }
}) satisfies Screens;
