import type { Locator } from 'playwright';
import type { RunningApp } from './RunningApp';

/** Opens the settings from the user's menu, at this section. Gives the dialog. */
export async function openSettings({ page }: RunningApp, section: string): Promise<Locator> {
  await page.locator('.js-user-profile').click();
  await page.locator('.js-settings').click();
  const dialog = page.getByRole('dialog').filter({ has: page.locator('.settings-popup') });
  await dialog.locator('.settings-menu-list').getByText(section, { exact: true }).click();
  return dialog;
}
