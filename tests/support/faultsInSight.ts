import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import type { Page } from 'playwright';

const axeScript = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** An open menu takes the focus and stands in no landmark, as the dialogs that axe knows do. */
const RULES = `axe.configure({
  checks: [{ id: 'region', options: { regionMatcher: 'dialog, [role=dialog], [role=alertdialog], #context-menu-wrapper, svg' } }],
});`;

/** What axe finds wrong on the page as it stands, one line for each element; by all of its rules unless some are named. */
export async function findAxeFaults(page: Page, rules?: string[]): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(`${axeScript};${RULES}`);
  const options = { resultTypes: ['violations'], ...(rules && { runOnly: rules }) };
  const { violations } = await page.evaluate<AxeResults>(`axe.run(${JSON.stringify(options)})`);
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, any, all, none }) => `${id}: ${target} (${[...any, ...all, ...none][0]?.message})`),
  );
}

/** The controls of which a part lies where no scrolling brings it into view. */
export function findCutOffControls(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const TOLERANCE_PX = 2;
    const controls = document.querySelectorAll<HTMLElement>('button, a[href], input, textarea, [role="menuitem"]');
    const findEdge = (control: HTMLElement): string | undefined => {
      let { left, right, top, bottom } = control.getBoundingClientRect();
      if (right - left < TOLERANCE_PX || bottom - top < TOLERANCE_PX) return undefined;
      let { position } = getComputedStyle(control);
      for (let box = control.parentElement; box; box = box.parentElement) {
        const { overflowX, overflowY, position: ownPosition } = getComputedStyle(box);
        const isPage = box === document.documentElement;
        // What is placed by another box is clipped by none between.
        if (!isPage && (position === 'fixed' || (position === 'absolute' && ownPosition === 'static'))) continue;
        position = ownPosition;
        const frame = isPage ? new DOMRect(0, 0, innerWidth, innerHeight) : box.getBoundingClientRect();
        if (/auto|scroll/.test(overflowX)) ({ left, right } = frame);
        if (/auto|scroll/.test(overflowY)) ({ top, bottom } = frame);
        const over = Math.max(frame.left - left, right - frame.right, frame.top - top, bottom - frame.bottom);
        if ((isPage || overflowX !== 'visible') && over > TOLERANCE_PX)
          return `${Math.round(over)} px beyond ${box.className || box.tagName}`;
      }
      return undefined;
    };
    return [...controls].flatMap((control) => {
      const isShown = control.checkVisibility({ visibilityProperty: true, opacityProperty: true });
      const edge = isShown && findEdge(control);
      return edge ? `${control.ariaLabel ?? control.textContent?.trim()} lies ${edge}` : [];
    });
  });
}

/** What slides, turns or pulses. A transition of a millisecond, by which some pieces hear of its end, is none. */
export function findMotion(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    document
      .getAnimations()
      .filter(({ effect }) => Number(effect?.getComputedTiming().activeDuration) > 10)
      .map(({ effect }) => `${(effect as KeyframeEffect).target?.className} moves`),
  );
}
