/*
 * Runs the benchmarks whose names match and prints a line for each figure, then a verdict on all
 * of them. Those from `tests/bench` are imported and run in this process; those from `app` run as
 * gallery pages in Chromium. Both kinds hand their figures to one `report`, which prints them at
 * once and collects them for the verdict.
 */
import { pathToFileURL } from 'node:url';
import type { Figure } from '../../app/shared/Figure';
import buildForStories from '../../tests/support/buildForStories';
import { openGallery } from '../../tests/support/openGallery';
import { type ChosenFile, chosenFiles } from '../chosenFiles';
import { chromiumProgram } from '../chromiumProgram';
import { figureLine, verdictOn } from '../figures';

export default async function bench(wanted: string[]): Promise<void> {
  // Looked up first, so that a missing browser ends the command before any build or measurement.
  const chromium = chromiumProgram();
  const ofProgram = chosenFiles('tests/bench', 'bench', wanted);
  const ofPage = chosenFiles('app', 'bench', wanted);
  if (ofProgram.length + ofPage.length === 0) throw new Error(`No benchmark is named like "${wanted.join(' ')}".`);

  const figures: Figure[] = [];
  const report = (measured: Figure[]) => {
    for (const figure of measured) console.log(figureLine(figure));
    figures.push(...measured);
  };
  if (ofProgram.length > 0) await buildForStories();
  for (const { path } of ofProgram) {
    const { default: measure } = await import(pathToFileURL(path).href);
    report(await measure());
  }
  if (ofPage.length > 0) await measureInPage(chromium, ofPage, report);
  // Beside the figures, not among them: those lines stay JSON.
  console.error(verdictOn(figures));
}

async function measureInPage(chromium: string, benchmarks: ChosenFile[], report: (figures: Figure[]) => void) {
  const gallery = await openGallery(chromium, 'production');
  try {
    for (const { name } of benchmarks) {
      const page = await gallery.open(`bench/${name}`);
      // A benchmark's page shows its figures as JSON text, which is parsed back here.
      report(JSON.parse(await page.locator('.gallery__figures').innerText()));
      await page.close();
    }
  } finally {
    await gallery.close();
  }
}
