import { mkdtempSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator } from 'playwright';
import { expect } from 'playwright/test';
import type { RunningApp } from './RunningApp';

/** Puts a file on this person's disk, and gives its path. It goes with the installation. */
export function fileOf(app: RunningApp, name: string, content: string | Uint8Array): string {
  const path = join(mkdtempSync(join(app.appDataFolder, 'desk-')), name);
  writeFileSync(path, content);
  return path;
}

/** The rows of the attachments that wait in the composer. */
export function attachmentRows(app: RunningApp): Locator {
  return app.page.locator('.dialog-keyboard').getByRole('listitem');
}

/** Through the clip's menu and the system's picker. */
export async function pickFiles(app: RunningApp, ...paths: string[]): Promise<void> {
  const picker = app.page.waitForEvent('filechooser');
  // The page may load anew under the menu, and its click fails first.
  picker.catch(() => {});
  await app.page.locator('.js-message-attachment').click();
  await app.page
    .getByRole('menu')
    .getByRole('menuitem', { name: /^(File|Файл)$/ })
    .click();
  await (await picker).setFiles(paths);
}

/** Until each of them has its preview. */
export async function attach(app: RunningApp, ...paths: string[]): Promise<void> {
  const before = await attachmentRows(app).count();
  await pickFiles(app, ...paths);
  await attachmentRows(app)
    .nth(before + paths.length - 1)
    .waitFor();
  await expect(attachmentRows(app).locator('.media-disc--waiting')).toHaveCount(0);
}

/** Holds files from the desktop over an element. Answers the way to let them fall. */
export async function dragOver(target: Locator, ...files: string[]): Promise<() => Promise<void>> {
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {};
  const line = await target.page().context().newCDPSession(target.page());
  const drag = { x: x + width / 2, y: y + height / 2, data: { items: [], files, dragOperationsMask: 1 } };
  for (const type of ['dragEnter', 'dragOver', 'dragOver'] as const) {
    await line.send('Input.dispatchDragEvent', { type, ...drag });
  }
  return async () => {
    await line.send('Input.dispatchDragEvent', { type: 'drop', ...drag });
    await line.detach();
  };
}
