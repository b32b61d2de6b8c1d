/*
 * Draws the icons that don't fit the kit's pen, each on a canvas of its own size. The canvas given
 * to `drawIcon` replaces the pen entirely, so line widths and ends are set on the shapes, and
 * colours that aren't set there are left to stylesheets. The fallback tiles share one template and
 * differ just in their subject.
 */
import { drawIcon } from './drawIcon';

const canvas = (viewBox: string) => ({ viewBox, fill: 'none' });
/**
 * `as const` keeps the literal types; as plain strings the values would not fit the SVG props.
 */
const ROUND = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * The ring is about 126 units long (2 * 3.14 * 20). A dash of 90 covers some 72 percent of it, and
 * the gap of 150 is longer than the rest, so no second dash begins.
 */
export const LoaderIcon = drawIcon(
  'ui-kit-icon__loader',
  <g>
    <circle
      cx={25}
      cy={25}
      r={20}
      strokeWidth={5}
      strokeLinecap="round"
      strokeDasharray="90 150"
      strokeDashoffset={0}
    />
  </g>,
  { viewBox: '0 0 50 50', 'aria-hidden': true, shapeRendering: 'geometricPrecision' },
);

/**
 * The canvas runs from -3 to 23 in both directions, which puts its centre at 10, 10, the middle of
 * the clock. The margin leaves room for the arrow head.
 */
export const ClockArrowIcon = drawIcon(
  'ui-kit-icon__clock-arrow-icon',
  <>
    <path d="M10 5v5l3.5 2" {...ROUND} />
    <path d="M19 10a9 9 0 1 1-1.2-4.5" />
    <path d="M18.3 1.5v4.3H14" {...ROUND} />
  </>,
  canvas('-3 -3 26 26'),
);

export const ContactIcon = drawIcon(
  'ui-kit-icon__contact',
  <g fill="none">
    <path
      strokeWidth={0.9}
      d="M5.25 5a2.75 2.75 0 1 0 5.5 0 2.75 2.75 0 1 0-5.5 0M2.8 13a4 4 0 0 1 4-4h2.4a4 4 0 0 1 4 4 .8.8 0 0 1-.8.8H3.6a.8.8 0 0 1-.8-.8"
    />
  </g>,
  canvas('0 0 16 16'),
);

/**
 * The shift by 1 brings the circle to 1 through 15 on a canvas of 16. Half the line, 0.45, still
 * fits outside it.
 */
export const StickerIcon = drawIcon(
  'ui-kit-icon__sticker',
  <g fill="none" fillRule="evenodd">
    <g transform="translate(1 1)" strokeWidth={0.9} {...ROUND}>
      <circle cx={7} cy={7} r={7} />
      <path d="M4 8.8a3.5 3.5 0 0 0 6 0M3.5 5.8a1.1 1.1 0 0 1 2.2 0M8.3 5.8a1.1 1.1 0 0 1 2.2 0" />
    </g>
  </g>,
  canvas('0 0 16 16'),
);

export const PlayIcon = drawIcon(
  'ui-kit-icon__play',
  <>
    <circle className="ui-kit-icon__play-wrapper" cx={15.5} cy={15.5} r={15} fillRule="evenodd" />
    <path
      className="ui-kit-icon__play-button"
      fillRule="evenodd"
      d="M12 11a1 1 0 0 1 1.5-.9l7.6 4.5a1 1 0 0 1 0 1.8l-7.6 4.5A1 1 0 0 1 12 20z"
    />
  </>,
  canvas('0 0 31 31'),
);

/**
 * The bars span 11 to 14 and 17 to 20, so they sit evenly around the disc's centre at 15.5.
 */
export const PauseIcon = drawIcon(
  'ui-kit-icon__pause',
  <>
    <circle className="ui-kit-icon__pause-wrapper" cx={15.5} cy={15.5} r={15} fillRule="evenodd" />
    <rect className="ui-kit-icon__pause-button" fill="white" x={11} y={10} width={3} height={11} rx={1.5} />
    <rect className="ui-kit-icon__pause-button" fill="white" x={17} y={10} width={3} height={11} rx={1.5} />
  </>,
  canvas('0 0 31 31'),
);

/**
 * Both sheets are filled areas, not strokes. In the front one `evenodd` cuts 5.5 to 14.5 out of 4
 * to 16, leaving a border 1.5 wide. The back one stops where the front sheet begins.
 */
export const CopyIcon = drawIcon(
  'ui-kit-icon__copy',
  <>
    <path
      fillRule="evenodd"
      d="M6 8h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2zM5.5 9.5v9h9v-9z"
    />
    <path fillRule="evenodd" d="M8 7V6a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-1v-1.5h1.5v-9h-9V7z" />
  </>,
  canvas('0 0 24 24'),
);

/** A grey tile whose white disc shows what is missing, struck through. */
const drawFallback = (subject: string) =>
  drawIcon(
    'ui-kit-icon__fallback-icon',
    <>
      <rect className="bg" width={70} height={70} />
      <circle className="icon" cx={35} cy={35} r={23} />
      <path className="bg" fillRule="evenodd" d={subject} />
      <path className="bg slash" fillRule="evenodd" d="M21 23.5 23.5 21 49 46.5 46.5 49z" />
    </>,
    { viewBox: '0 0 70 70' },
  );

/**
 * A subject has the tile's `bg` class, so it has to stay inside the disc, 23 units around 35, 35,
 * or it would merge with the tile.
 */
export const FallbackMessageIcon = drawFallback('M26 25h18a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3H29l-6 5V28a3 3 0 0 1 3-3z');
export const FallbackLinkIcon = drawFallback(
  'M27 28h6v3h-6a4 4 0 0 0 0 8h6v3h-6a7 7 0 0 1 0-14zM43 28h-6v3h6a4 4 0 0 1 0 8h-6v3h6a7 7 0 0 0 0-14zM28 33.5h14v3H28z',
);
export const FallbackVideoIcon = drawFallback(
  'M25 27h14a3 3 0 0 1 3 3v3l7-4v12l-7-4v3a3 3 0 0 1-3 3H25a3 3 0 0 1-3-3V30a3 3 0 0 1 3-3z',
);
/**
 * The mountain and the sun are outlines inside the frame, so `evenodd` cuts them out and the disc
 * shows through.
 */
export const FallbackPhotoIcon = drawFallback(
  'M26 25h18a3 3 0 0 1 3 3v14a3 3 0 0 1-3 3H26a3 3 0 0 1-3-3V28a3 3 0 0 1 3-3zM26 42h13l-7.5-8zM38.75 31a2.25 2.25 0 1 0 4.5 0 2.25 2.25 0 1 0-4.5 0',
);
export const FallbackLocationIcon = drawFallback(
  'M35 49c-6-5.5-10-11-10-17a10 10 0 0 1 20 0c0 6-4 11.5-10 17zM31 32a4 4 0 1 0 8 0 4 4 0 1 0-8 0',
);
