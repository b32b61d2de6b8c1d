/*
 * Takes pictures of the screens whose names match, or of all when no name is given. Program
 * screens are walked through in a `World` with a server after a build; gallery pages are opened in
 * Chromium, first as a whole sheet and then scene by scene.
 */
import { relative } from 'node:path';
import { pathToFileURL } from 'node:url';
import buildForStories from '../../tests/support/buildForStories';
import { type Gallery, openGallery } from '../../tests/support/openGallery';
import type { Screens } from '../../tests/support/Screens';
import { picturesFolder, takePictures } from '../../tests/support/takePictures';
import { World } from '../../tests/support/World';
import { type ChosenFile, chosenFiles } from '../chosenFiles';
import { chromiumProgram } from '../chromiumProgram';

export default async function screens(wanted: string[]): Promise<void> {
  const chromium = chromiumProgram();
  const pages = chosenFiles('app', 'gallery', wanted);
  const programScreens = chosenFiles('tests/screens', 'screens', wanted);
  if (pages.length + programScreens.length === 0) throw new Error(`No screen is named like "${wanted.join(' ')}".`);

  if (programScreens.length > 0) await pictureProgram(programScreens);
  // The gallery is opened only once the program's pictures are done, and `pictureGallery` closes
  // it even when a picture fails.
  if (pages.length > 0) await pictureGallery(await openGallery(chromium, 'development'), pages);
  console.log(`The pictures are in ${relative('.', picturesFolder)}.`);
}

async function pictureProgram(files: ChosenFile[]): Promise<void> {
  await buildForStories();
  for (const { name, path } of files) {
    const walk: Screens = (await import(pathToFileURL(path).href)).default;
    await World.during(({ server, launch }) => walk({ server, launch, shoot: takePictures }));
    console.log(name);
  }
}

async function pictureGallery(gallery: Gallery, pages: ChosenFile[]): Promise<void> {
  try {
    for (const { name } of pages) {
      const sheet = await gallery.open(`kit/${name}`);
      // A page without a single state gets no picture of the whole, only those of its scenes.
      if (await sheet.locator('.gallery__state').count()) await takePictures(name, sheet, { whole: '.gallery' });
      // Read before the sheet is closed, because the names cannot be fetched from a closed page.
      const scenes = await sheet.locator('[data-scene]').allTextContents();
      await sheet.close();
      for (const scene of scenes) {
        // Encoded so that a scene named `a/b` stays one part of the route, `a%2Fb`.
        const route = `kit/${name}/${encodeURIComponent(scene)}`;
        const page = await gallery.open(route);
        await takePictures(`${name}-${scene}`, page, { reopen: (size) => gallery.open(route, size) });
        await page.close();
      }
      console.log(name);
    }
  } finally {
    await gallery.close();
  }
}
