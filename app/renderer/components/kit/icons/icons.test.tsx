/*
 * Renders the icons into a real page and measures them there, because boxes, computed colours and
 * client widths need layout. One test walks through the whole `Icon` collection, and the others
 * cover the chevron's turn and the labelled file sheet. Each waits for `settle` around the render
 * before it reads the page.
 */
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { FileTypeIcon } from '../resources';
import { settle } from '../samples/testing';
import { CHEVRON_DIRECTION, Icon } from '.';

const stage = stageEachTest();
const find = (selector: string) => stage.page.querySelector(selector) as SVGGraphicsElement;

// The count is fixed, so adding or removing an icon means changing this number and the title. Each
// name doubles as a class by which the icon is found again.
test('each of the 82 icons takes the given size and class, and draws within its frame', async () => {
  const icons = Object.entries(Icon);
  await settle(() => stage.render(icons.map(([name, Picture]) => <Picture key={name} size={40} className={name} />)));
  expect(icons).toHaveLength(82);
  for (const [name] of icons) {
    const svg = stage.page.querySelector(`.ui-kit__icon.${name} > svg`) as SVGSVGElement;
    // The box around the loader grows while it turns.
    for (const animation of svg.getAnimations({ subtree: true })) animation.cancel();
    // The box is in the units of the `viewBox` and leaves out the width of strokes. The 0.1 allows
    // for rounding at the left and right edges.
    const drawn = svg.getBBox();
    const frame = svg.viewBox.baseVal;
    expect(svg.clientWidth, name).toBe(40);
    expect(drawn.width > 0, name).toBe(name !== 'Empty');
    expect(drawn.x >= frame.x - 0.1 && drawn.x + drawn.width <= frame.x + frame.width + 0.1, name).toBe(true);
  }
});

// RIGHT is 0, so this fails if the default ever replaces falsy values and not just a missing
// direction.
test('a chevron points down unless it is turned, also by 0 degrees', async () => {
  await settle(() =>
    stage.render(
      <>
        <Icon.Chevron id="usual" />
        <Icon.Chevron id="right" direction={CHEVRON_DIRECTION.RIGHT} />
      </>,
    ),
  );
  expect([find('#usual').style.transform, find('#right').style.transform]).toEqual(['rotate(90deg)', 'rotate(0deg)']);
});

// The label comes from the last part of the name and keeps its case; a long one is cut to its
// first and last two letters, as "markdown" to "mawn". README shows that the MIME type alone can
// decide the colour.
test.each([
  ['report.docx', 'application/msword', 'docx', '--blue-700'],
  ['archive.tar.gz', 'application/gzip', 'gz', '--gray-1800'],
  ['notes.markdown', undefined, 'mawn', '--gray-1800'],
  ['SCAN.PDF', 'application/pdf', 'PDF', '--red-300'],
  ['README', 'text/csv', '', '--green-300'],
])('the sheet of %s (%s) reads "%s"', async (fileName, mimeType, label, color) => {
  await settle(() =>
    stage.render(
      <>
        <FileTypeIcon {...{ fileName, mimeType }} />
        <i style={{ color: `var(${color})` }} />
      </>,
    ),
  );
  // The `i` element resolves the variable to a computed colour, so both sides are compared in the
  // same notation.
  expect(find('tspan').textContent).toBe(label);
  expect(getComputedStyle(find('path')).fill).toBe(getComputedStyle(find('i')).color);
});
