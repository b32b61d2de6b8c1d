import type { RunningApp } from './RunningApp';

/** Whether it starts open depends on the window's width. */
export async function openInfoPanel({ page }: RunningApp): Promise<void> {
  await page.locator('.info-panel-strip').waitFor({ state: 'attached' });
  if (await page.locator('.info-panel-wrapper:is(.info-panel-wrapper--toggle, .info-panel-wrapper--hide)').count()) {
    await page.locator('.info-panel-strip').dispatchEvent('click');
  }
}
