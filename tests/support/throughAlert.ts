import { PATIENCE_MS, type RunningApp } from './RunningApp';

/**
 * Does what brings this person an alert, and closes that. It goes by itself after some seconds, and a busy machine may need
 * them for one look or click: so the look begins first, and the click is none of the pointer's.
 */
export async function throughAlert({ page }: RunningApp, text: string, doing: () => Promise<unknown>): Promise<void> {
  const alert = page.getByRole('dialog').filter({ hasText: text });
  await Promise.all([alert.waitFor({ timeout: 2 * PATIENCE_MS }), doing()]);
  await page.evaluate(() => document.querySelector<HTMLElement>('.popup--confirmation .js-cancel-btn')?.click());
}
