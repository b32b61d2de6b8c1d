/*
 * Holds the icon table to an agreed list and checks in a real browser how the icons come out.
 * `readRow` parses the rows of the fixture, `draw` puts the registry's markup into one shared
 * element, and the checks read attributes, computed styles and geometry from the live `svg`. That
 * element and the theme are shared between tests: a second `draw` replaces the first picture, and
 * tests that depend on the pointer set `inert` before they draw.
 */
import { userEvent } from '@vitest/browser/context';
import { afterEach, describe, expect, test } from 'vitest';
import '../theme';
import { type IconContext, IconRegistry, iconList } from '.';
import { agreedIcons } from './agreedIcons.fixture';

const registry = new IconRegistry(iconList);
const place = document.body.appendChild(document.createElement('div'));
/**
 * An empty cell gives an empty list, where a bare `split` would give one empty word.
 */
const words = (text = '') => text.split(' ').filter(Boolean);

// Colours resolve against the theme on the root element, so a theme left behind would change what
// later tests read. `inert` is not reset here.
afterEach(() => {
  place.replaceChildren();
  delete document.documentElement.dataset.theme;
});

/**
 * Takes `namespace/name`. An unknown icon leaves the element empty and fails the check for exactly
 * one `svg` node, which also rules out stray text around the markup and makes the cast at the end
 * hold.
 */
function draw(path: string, context: IconContext = {}): SVGSVGElement {
  const [namespace, name] = path.split('/');
  place.innerHTML = registry.get(name, namespace, context)?.string ?? '';
  expect([...place.childNodes].map((node) => node.nodeName)).toEqual(['svg']);
  // A running animation would place and paint shapes according to the clock. Cancelled, they show
  // their plain styles.
  for (const animation of place.getAnimations({ subtree: true })) animation.cancel();
  return place.firstChild as SVGSVGElement;
}

/**
 * Cells are title, size, box, classes, colours and options, and the title may carry parameters. A
 * row `close modification=small|24|19x10|__edit|=white color-mute|size` gives the context `{
 * modification: 'small' }`, the size 24 by 24, the view box `0 0 19 10`, the classes `CALLER
 * svg-icon__edit`, the colours `white` and `var(--color-mute)`, and the option `size`.
 */
function readRow(namespace: string, row: string) {
  const [title, size = '', box, classes = '', colours, options] = row.split('|').map((cell) => cell.trim());
  const [name = '', ...parameters] = words(title);
  // An empty size becomes a pair of nulls, which is what `getAttribute` gives for a root without
  // width and height.
  const sides = (text: string) => (text.includes('x') ? text.split('x') : [text || null, text || null]);
  const own = words(classes.replace(/(^| )__/g, '$1svg-icon__'));
  return {
    title,
    name,
    path: `${namespace}/${name}`,
    context: Object.fromEntries(parameters.map((parameter) => parameter.split('='))) as IconContext,
    size: sides(size),
    viewBox: box?.includes(' ') ? box : `0 0 ${sides(box || size).join(' ')}`,
    classes: classes === 'NONE' ? null : (own.includes('CALLER') ? own : ['CALLER', ...own]).join(' '),
    colours: words(colours).map((colour) => (/^[#=]/.test(colour) ? colour.replace('=', '') : `var(--${colour})`)),
    options: words(options),
  };
}

/**
 * Reads the attributes as written, before styles apply. Colours are lowercased, distinct and
 * sorted, so a row must write its hex colours in lower case and name a colour once, in whatever
 * order.
 */
function coloursOf(svg: Element): string[] {
  const paints = [svg, ...svg.querySelectorAll('*')].flatMap((node) =>
    ['fill', 'stroke', 'stop-color'].map((name) => node.getAttribute(name)?.toLowerCase() ?? 'none'),
  );
  return [...new Set(paints)].filter((paint) => !/^(none|transparent|url)/.test(paint)).sort();
}

/** The shapes that leave a trace on the screen, with the styles applied. */
function paintedShapes(svg: Element): SVGGraphicsElement[] {
  // Shapes inside a mask are left out, since they shape other drawings and are not painted
  // themselves.
  return [...svg.querySelectorAll<SVGGraphicsElement>(':is(path, circle, rect, text):not(mask *)')].filter((shape) => {
    const { fill, stroke } = getComputedStyle(shape);
    const { width, height } = shape.getBBox();
    // A level or upright line has a box with one side of 0, so the sides are added, not
    // multiplied. Computed styles report `transparent` as `rgba(0, 0, 0, 0)`.
    return width + height > 0 && [fill, stroke].some((paint) => paint !== 'none' && paint !== 'rgba(0, 0, 0, 0)');
  });
}

/** How far a shape, with its line, reaches out of the view box. */
function overhang(shape: SVGGraphicsElement, svg: SVGSVGElement): number {
  const { stroke, strokeWidth } = getComputedStyle(shape);
  const halfLine = stroke === 'none' || shape.closest('[mask]') ? 0 : Number.parseFloat(strokeWidth) / 2;
  // Goes from the shape's own units to the screen and back into view box units, so that transforms
  // on the shape and its groups count.
  const toViewBox = svg
    .getScreenCTM()
    ?.inverse()
    .multiply(shape.getScreenCTM() as DOMMatrix) as DOMMatrix;
  const { x, y, width, height } = shape.getBBox();
  const points =
    shape instanceof SVGGeometryElement
      ? Array.from({ length: 60 }, (_, step) => shape.getPointAtLength((shape.getTotalLength() * step) / 59))
      : [];
  // The corners of a turned bounding box can lie far outside the shape itself. For a turned shape,
  // 60 points along its outline, both ends included, are measured instead.
  const isTurned = Math.abs(toViewBox.b) > 1e-6;
  const extremes = isTurned ? points : [new DOMPoint(x, y), new DOMPoint(x + width, y + height)];
  const box = svg.viewBox.baseVal;
  const distances = extremes
    .map((point) => new DOMPoint(point.x, point.y).matrixTransform(toViewBox))
    .flatMap((point) => [box.x - point.x, point.x - box.x - box.width, box.y - point.y, point.y - box.y - box.height]);
  return Math.max(...distances) + halfLine;
}

// The keys are compared as lists, so the namespaces must also stand in the same order as in the
// fixture.
test('the table holds the agreed namespaces', () => {
  expect(Object.keys(iconList)).toEqual(Object.keys(agreedIcons));
});

describe.each(Object.entries(iconList))('%s', (namespace, map) => {
  const rows = (agreedIcons[namespace] ?? '')
    .split('\n')
    .filter((row) => row.trim())
    .map((row) => readRow(namespace, row));

  // Sets, because an icon with several variants has a row for each of them, all with the same
  // name.
  test('holds the agreed names', () => {
    expect(new Set(Object.keys(map))).toEqual(new Set(rows.map(({ name }) => name)));
  });

  test.each(rows)('$title is as agreed, visible and whole', ({ path, context, ...agreed }) => {
    // The class is the very word that `readRow` puts into the expected classes, so the comparison
    // also fixes whether the caller's class comes first or last.
    const svg = draw(path, { ...context, class: 'CALLER' });
    expect(svg.getAttribute('class')).toBe(agreed.classes);
    expect([svg.getAttribute('width'), svg.getAttribute('height')]).toEqual(agreed.size);
    expect(svg.getAttribute('viewBox')).toBe(agreed.viewBox);
    expect(coloursOf(svg)).toEqual(agreed.colours.toSorted());
    expect(svg.outerHTML).not.toMatch(/NaN|"undefined/);

    // A variable that a theme does not define reads as an empty string, and the failure then lists
    // the names that are missing.
    const variables = [...svg.outerHTML.matchAll(/var\((--[\w-]+)\)/g)].map(([, variable = '']) => variable);
    for (const theme of ['classic', 'light', 'dark']) {
      document.documentElement.dataset.theme = theme;
      expect(variables.filter((variable) => !getComputedStyle(svg).getPropertyValue(variable))).toEqual([]);
    }

    const shapes = paintedShapes(svg);
    expect(shapes).not.toEqual([]);
    expect(Math.max(...shapes.map((shape) => overhang(shape, svg)))).toBeLessThan(0.1);

    // This takes the first `svg` out of the page, so whatever measures it has to come before. The
    // height of 0 counts as not set and must leave the usual height, even where the width may be
    // replaced.
    const asked = draw(path, { ...context, options: { size: { width: 77, height: 0 }, color: '#abcdef' } });
    const [width, height] = agreed.size;
    expect(asked.getAttribute('width')).toBe(agreed.options.includes('size') ? '77' : width);
    expect(asked.getAttribute('height')).toBe(height);
    expect(coloursOf(asked).includes('#abcdef')).toBe(agreed.options.includes('color'));
  });

  test('no value of a caller becomes markup', () => {
    // Has both kinds of quote and a tag, to break out of an attribute as well as out of text.
    // Escaped, the word `onclick` may remain, but not with a bare quote after it.
    const attack = `"'><b onclick="x">`;
    const options = { size: { width: attack, height: attack }, color: attack, docType: attack };
    const hostile = { class: attack, name: attack, fileExtensions: attack, options };
    for (const { name, context } of rows) {
      const markup = registry.get(name, namespace, { ...context, ...hostile, colorFileExtensions: attack })?.string;
      expect(markup).not.toMatch(/<b|onclick="/);
    }
  });
});

describe('styles reach into the pictures', () => {
  function paintOf(node: Element | null, property: string): string {
    // Right after a change, a transition still reports a colour between old and new. Cancelling it
    // makes the final one readable.
    for (const transition of place.getAnimations({ subtree: true })) transition.cancel();
    return getComputedStyle(node as Element).getPropertyValue(property);
  }

  // Lets the browser resolve the variable through a real colour property, so that it comes back in
  // the same notation as the computed paint of an icon.
  function colour(variable: string): string {
    place.style.outlineColor = `var(--${variable})`;
    return getComputedStyle(place).outlineColor;
  }

  // Rows with two state classes fix which one wins: `svg-icon--muted` beats the warning and the
  // active state.
  test.each([
    ['actions/close', 'svg-icon__close--default', 'path', 'stroke', 'main-color-btn'],
    ['actions/edit', 'svg-icon__edit--stroke', 'path', 'stroke', 'main-color-btn'],
    ['actions/edit', 'svg-icon__edit--stroke', 'path', 'fill', 'transparent'],
    ['actions/copy', 'svg-icon__copy--disabled', 'path', 'fill', 'main-color-btn-disable'],
    ['actions/loader', 'loader-icon--white', 'circle', 'stroke', 'white'],
    ['chatDetails/read-message', 'svg-icon__read-msg--active', 'path', 'fill', 'color-active'],
    ['chatDetails/group', 'svg-icon__group--warning', 'path', 'fill', 'red-800'],
    ['chatDetails/group', 'svg-icon__group--warning svg-icon--muted', 'path', 'fill', 'color-mute'],
    ['chatDetails/message-calls', 'svg-icon--active svg-icon--muted', 'path', 'fill', 'color-mute'],
    ['chatDetails/message-reply', 'svg-icon--unread', 'path', 'fill', 'color-default'],
    ['keyboard-panel/stickers', 'svg-icon__stickers--disable', 'circle', 'stroke', 'gray-900'],
    ['keyboard-panel/send', 'svg-icon__send--active', 'path', 'stroke', 'color-service'],
    ['media/location', '', 'path', 'fill', 'color-descr'],
    ['media/stickers', 'svg-icon__sticker--unread', 'circle', 'stroke', 'color-default'],
    ['media/video', 'svg-icon__video--unread svg-icon__video--mute', 'rect', 'stroke', 'color-mute'],
    ['media/audio', 'svg-icon__audio--mute', 'path', 'fill', 'color-mute'],
    ['media/photo', 'svg-icon--unread', 'path', 'fill', 'color-default'],
    ['settings/return', 'svg-icon__return--stroke', 'path', 'stroke', 'main-color-btn'],
    ['memberRole/admin', '', 'circle', 'fill', 'color-mute'],
    ['memberRole/speaker', 'svg-icon__speaker--active', 'circle', 'fill', 'main-color-btn'],
    ['conferenceTools/audio-call', 'svg-icon__audiocall--green', 'circle', 'fill', 'green-700'],
    ['conferenceTools/recording', 'svg-icon__recording--red', 'circle', 'fill', 'red-800'],
    ['connectionQuality/connection-quality', 'svg-icon__quality--average', '.middle-level', 'fill', 'yellow-300'],
    ['connectionQuality/connection-quality', 'svg-icon__quality--bad', '.junior-level', 'fill', 'red-800'],
  ])('%s with "%s": the %s has the %s %s', (path, classes, part, property, variable) => {
    // Wherever an earlier test left the pointer, it is not over this icon.
    place.inert = true;
    expect(paintOf(draw(path, { class: classes }).querySelector(part), property)).toBe(colour(variable));
  });

  test('only the part of a split button that lies under the pointer lights up, and none of a disabled one', async () => {
    // Earlier tests leave the element inert, and an inert element does not react to the pointer.
    place.inert = false;
    const svg = draw('conferenceTools/micro-off', { isMicroSettingAvailable: true });
    // A function, because the colours are read twice: under the pointer, and again once the button
    // is disabled with the pointer still on it.
    const fills = () =>
      ['.main-button', '.more-button'].map((part) => paintOf(svg.querySelector(`${part} > *`), 'fill'));
    await userEvent.hover(svg.querySelector('.js-tools-micro-select') as Element);
    expect(fills()).toEqual([colour('color-mute'), colour('main-color-btn-call-panel-hover')]);
    svg.classList.add('disabled');
    expect(fills()).toEqual([colour('color-mute'), colour('color-mute')]);
  });

  // The rows with a disabled class expect hovering to leave the resting colour alone.
  test.each([
    ['actions/close', '', 'path', 'stroke', 'main-color-btn-call-panel-hover'],
    ['actions/copy', 'svg-icon__copy--disabled', 'path', 'fill', 'main-color-btn-disable'],
    ['conferenceTools/audio-call', 'svg-icon__audiocall--green', 'circle', 'fill', 'green-900'],
    ['conferenceToolsMini/camera-on-mini', '', 'circle', 'fill', 'main-color-btn-hover'],
    ['conferenceToolsMini/camera-off-mini', '', 'circle', 'fill', 'main-color-btn-call-panel-hover'],
    ['conferenceToolsMini/finish-call-mini', 'disabled', 'circle', 'fill', 'red-800'],
    ['ombra/menu', '', '.ombra-menu-background', 'fill', 'nerlo-menu-bg'],
  ])('%s with "%s" under the pointer: the %s has the %s %s', async (path, classes, part, property, variable) => {
    place.inert = false;
    const svg = draw(path, { class: classes });
    await userEvent.hover(svg);
    expect(paintOf(svg.querySelector(part), property)).toBe(colour(variable));
  });
});

describe('parameters of single icons', () => {
  // The values differ from the keys, so the icon must compare with the table it is handed. Without
  // that table, `SHEET` gets the colours of `other`, though its gradient's id still ends in
  // `SHEET`.
  const NERLODOCUMENT_TYPES = { TABLE: 'SHEET', PRESENTATION: 'SLIDES', TEXT: 'WORDS', SCHEME: 'CHART' };

  test.each([
    [{ docType: 'SHEET', NERLODOCUMENT_TYPES }, 'table', 'SHEET'],
    [{ docType: 'SLIDES', NERLODOCUMENT_TYPES }, 'presentation', 'SLIDES'],
    [{ docType: 'WORDS', NERLODOCUMENT_TYPES }, 'file', 'WORDS'],
    [{ docType: 'CHART', NERLODOCUMENT_TYPES }, 'scheme', 'CHART'],
    [{ docType: 'OTHER', NERLODOCUMENT_TYPES }, 'other', 'OTHER'],
    [{ docType: null, NERLODOCUMENT_TYPES }, 'other', 'other'],
    [{ docType: 'SHEET' }, 'other', 'SHEET'],
    [undefined, 'other', 'other'],
  ])('a document takes the colours and the gradient of its kind (%#)', (options, pair, idEnding) => {
    const svg = draw('documents/nerlo-document', { options });
    expect(coloursOf(svg)).toEqual(['start', 'stop'].map((end) => `var(--nerlodoc-${pair}-gradient-${end})`));
    expect(svg.querySelector('linearGradient')?.id).toBe(`nerlo-doc-gradient${idEnding}`);
    expect(svg.querySelector('path')?.getAttribute('fill')).toContain(`url(#nerlo-doc-gradient${idEnding})`);
  });

  test('a file sheet shows its extension as text', () => {
    // Printed unescaped, `<i>` would become an element and vanish from the text.
    expect(draw('media/file-extension', { fileExtensions: '<i>' }).textContent).toBe(' <i>');
    expect(draw('media/file-extension').textContent).toBe(' ');
  });

  test.each([
    ['top', 8, 6],
    ['left', 6, 8],
    ['right', 10, 8],
    ['Top', 8, 10],
    [undefined, 8, 10],
  ])('the chevron with the direction %s has its tip at %i, %i', (direction, x, y) => {
    const chevron = draw('ui/chevron', { direction }).querySelector('path') as SVGPathElement;
    // Both arms are equally long, so the point halfway along the path is the tip.
    const tip = chevron.getPointAtLength(chevron.getTotalLength() / 2);
    expect([Math.round(tip.x), Math.round(tip.y)]).toEqual([x, y]);
  });

  test.each(['actions/remove', 'ui/play', 'ui/pause'])('%s can be found by the name it was asked for', (path) => {
    expect(draw(path, { name: 'asked' }).dataset.name).toBe('asked');
    expect(draw(path).dataset.name).toBe('');
  });

  // An empty list is truthy in JavaScript, yet here it must count as not set, like the other
  // values.
  test.each([0, '', false, []])('a flag of %j gives the plain button', (isMicroSettingAvailable) => {
    expect(draw('conferenceTools/micro-on', { isMicroSettingAvailable }).querySelector('.more-button')).toBeNull();
  });

  // `constructor` would be found on a plain object through its prototype, so the lookup must know
  // own entries only.
  test.each(['New', 'constructor', '', null])('the modification %j gives the usual picture', (modification) => {
    expect(draw('actions/loader', { modification }).classList).toContain('loader-icon');
  });

  test('a colour that one caller asked for does not stick, and an empty one gives the usual colour', () => {
    // The coloured drawing has to come first: `icon` keeps the usual shapes after working them
    // out, and a wrongly kept pink would show in the second drawing.
    draw('chatDetails/message-failed', { options: { color: 'pink' } });
    expect(coloursOf(draw('chatDetails/message-failed', { options: { color: '' } }))).toContain('var(--red-800)');
  });
});
