/*
 * Draws the document icons, a folded sheet with the logo mark cut out of it. For a document of a
 * known kind, the caller's options go through coloursOf to a gradient id and two colours, and
 * kindIcon hands these to a paint function and adds the gradient itself. The icon for any kind
 * needs no options: it fills the sheet with a bitmap through a pattern. Both use markedSheet for
 * the outline.
 */
import { type Attributes, EVEN_ODD, element, gradient, shape } from '../drawing';
import { foldedSheet, logoMark } from '../glyphs';
import { type IconForm, icon, variableIcon, variants } from '../icon';
import type { IconContext, IconTemplate } from '../iconTypes';

/** 512 by 512 pixels: a band in the colour of each kind of document. */
const ALL_KINDS_PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAgAAAAIAAgMAAACJFjxpAAAADFBMVEU1tWwqf8nlgSvPS4iwb2ZpAAAA6ElEQVR42u3OQQEAIAwAoZW0pCVnjHsICZgBAAAAAAAAAAAAAAAAAAAAAAAA+N6JCQgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAgICAj0gRsTEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEOgDGxMQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBDIAw/+cY/rn3wc9AAAAABJRU5ErkJggg==';

/** The entry of the caller's table of kinds, and the name of its pair of colours. */
const COLOUR_PAIRS = [
  ['TABLE', 'table'],
  ['PRESENTATION', 'presentation'],
  ['TEXT', 'file'],
  ['SCHEME', 'scheme'],
] as const;

const CLASS = 'svg-icon__nerlodocument';

/**
 * The kind is compared with the caller's own table, so its values are not fixed here. If it equals
 * the TEXT entry, the colours are those named file. A kind that matches no entry gets the colours
 * named other but keeps its own gradient id.
 */
function coloursOf({ options }: IconContext) {
  const kind = options?.docType;
  const kinds = options?.NERLODOCUMENT_TYPES as Readonly<Record<string, unknown>> | null | undefined;
  // Checking kind first matters: with no kind and no such entry in the table, undefined would
  // equal undefined and the first pair would win.
  const pair = COLOUR_PAIRS.find(([entry]) => kind && kinds?.[entry] === kind)?.[1] ?? 'other';
  return {
    id: `nerlo-doc-gradient${kind || 'other'}`,
    start: `var(--nerlodoc-${pair}-gradient-start)`,
    end: `var(--nerlodoc-${pair}-gradient-stop)`,
  };
}

/**
 * The mark joins the sheet's path, so it becomes a hole once the even-odd rule is applied. For the
 * small sheet it is 16 × 0.54 = 8.64 wide and centred at (12, 13.2), a little below the middle.
 */
function markedSheet(x: number, y: number, width: number, height: number) {
  const { sheet, flap } = foldedSheet(x, y, width, height);
  return { sheet: sheet + logoMark(width * 0.54, x + width / 2, y + height * 0.56), flap };
}

const smallSheet = () => markedSheet(4, 2, 16, 20);

function kindIcon(form: IconForm, direction: Attributes, paint: (blend: string, end: string) => string): IconTemplate {
  return variableIcon(form, (context) => {
    // The id holds the caller's kind, so it is escaped inside url(#...), while the gradient
    // element gets it as it is.
    const { id, start, end } = coloursOf(context);
    // The id may resolve to a copy in a hidden icon, which paints nothing: then the end colour steps in.
    const blend = `url(#${CSS.escape(id)}) ${end}`;
    // The coordinates are in units of the drawing, not of the shape, so one gradient line may
    // begin well outside the box, as at y = -22.
    return paint(blend, end) + gradient(id, { ...direction, gradientUnits: 'userSpaceOnUse' }, start, end);
  });
}

/**
 * Takes the size now and the colours later, which gives kindIcon the paint function it expects.
 */
const blendedSheet = (width: number, height: number) => (blend: string, end: string) => {
  const { sheet, flap } = markedSheet(0, 0, width, height);
  return shape(sheet, blend, EVEN_ODD) + shape(flap, end);
};

export const suiteDocument = variants(
  kindIcon({ box: [28, 34], classes: CLASS }, { x1: 0, y1: -22, x2: 4, y2: 32 }, blendedSheet(28, 34)),
  {
    small: kindIcon({ box: 24, classes: `${CLASS} ${CLASS}--small` }, {}, (blend, end) => {
      // Here the roles are swapped: the flap has the gradient and the sheet the plain end colour.
      const { sheet, flap } = smallSheet();
      return shape(flap, blend) + shape(sheet, end, EVEN_ODD);
    }),
    large: kindIcon(
      { box: [32, 38], size: [30, 35], classes: `${CLASS} ${CLASS}--large` },
      { x1: 48, y1: -20, x2: 4, y2: 34 },
      blendedSheet(32, 38),
    ),
  },
);

export const anySuiteDocument = icon({ box: 24, classes: CLASS }, () => {
  const { sheet, flap } = smallSheet();
  // The units are fractions of the filled shape. Dividing by 512 brings the picture to 1, and the
  // 1.25 makes up for a sheet of 16 by 20: 1.25 × 16 equals 1 × 20, so the picture stays square.
  // The extra quarter of the width is split by the shift of -.125.
  const pattern = element(
    'pattern',
    { id: 'pattern0_4920_80', patternContentUnits: 'objectBoundingBox', width: 1, height: 1 },
    element('use', { href: '#image0_4920_80', transform: `matrix(${1.25 / 512} 0 0 ${1 / 512} -.125 0)` }),
  );
  // The pattern finds this image by its id, so the two must change together.
  const picture = element('image', { id: 'image0_4920_80', width: 512, height: 512, href: ALL_KINDS_PICTURE });
  return (
    shape(sheet, 'url(#pattern0_4920_80) var(--nerlodoc-file-gradient-stop)', EVEN_ODD) +
    shape(flap, 'var(--nerlodoc-table-gradient-stop)') +
    element('defs', {}, pattern, picture)
  );
});
