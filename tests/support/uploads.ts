import { randomFillSync } from 'node:crypto';
import type { Locator } from 'playwright';
import { PNG } from 'pngjs';
import { fileOf } from './attaching';
import type { RunningApp } from './RunningApp';

/** Nothing in it can be packed: this many pixels are three times as many bytes. */
export function noisyPicture(side: number): Buffer {
  const png = new PNG({ width: side, height: side });
  randomFillSync(png.data);
  return PNG.sync.write(png, { colorType: 2, deflateLevel: 0, filterType: 0 });
}

/** Through the last tile of the settings' pictures and the system's picker. */
export async function uploadPicture(app: RunningApp, dialog: Locator, name: string, content: string | Buffer) {
  const picker = app.page.waitForEvent('filechooser');
  await dialog.getByRole('button', { name: 'Add a picture of your own' }).click();
  await (await picker).setFiles(fileOf(app, name, content));
}

/** How many uploaded pictures lie on the disk. */
export function storedPictures({ page }: RunningApp): Promise<number> {
  return page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open('resources');
        opening.onsuccess = () => {
          const counting = opening.result.transaction('pictures').objectStore('pictures').count();
          opening.result.close();
          counting.onsuccess = () => resolve(counting.result);
        };
      }),
  );
}
