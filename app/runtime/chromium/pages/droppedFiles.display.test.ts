import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { nextEvent } from '../../common/Emitter';
import { stageOnDisplay } from '../../testing/displayTrial';
import { dragFiles } from '../../testing/dragFiles';

declare const dropped: Promise<string[]>;

// Files are dropped in one with UTF-8 wherever the whole program is tested.
vi.stubEnv('LC_ALL', 'C');
const stage = stageOnDisplay();

test('a file with a Cyrillic name can be dropped on a page also in a locale without UTF-8', async () => {
  const { contents } = await stage.showMain();
  await contents.call(() => {
    const names = new Promise((resolve) => {
      document.ondragover = (event) => event.preventDefault();
      document.ondrop = (event) => {
        event.preventDefault();
        resolve([...(event.dataTransfer?.files ?? [])].map(({ name }) => name));
      };
    });
    Object.assign(globalThis, { dropped: names });
  });
  const { x } = stage.user;
  const [window = 0] = await x.numbers(x.root, '_NET_CLIENT_LIST');
  const path = join(stage.trial.folder, 'Отчёт.txt');
  writeFileSync(path, 'Figures');

  const drag = await dragFiles(x, window, path);
  await drag.over({ x: 400, y: 400 });
  // A browser that ends never answers.
  await Promise.race([drag.drop(), nextEvent(contents, 'destroyed')]);

  expect(await contents.call(() => dropped)).toEqual(['Отчёт.txt']);
});
