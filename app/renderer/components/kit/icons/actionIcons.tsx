/*
 * Builds the icons for actions such as closing, searching, pinning and replying, once, while the
 * module loads. Path data, shared from the glyphs or written in place, becomes shapes through
 * `line`, `solid` or `crossed`. `drawIcon` then wraps a single picture, while `drawVariants` picks
 * among several by the `type` prop at each render. The shapes are laid out on the pen's 24 by 24
 * canvas and inherit its stroke and empty fill unless they set their own.
 */
import {
  BIN,
  BIN_RIBS,
  BOOKMARK,
  BUBBLE,
  CHEVRON,
  CROSS,
  DOWN_TO_TRAY,
  FORWARD_ARROW,
  MAGNIFIER,
  PEN,
  PIN,
  REPLY_ARROW,
} from '../../../../ui/icon/glyphs';
import { crossed, drawIcon, drawVariants, line, solid } from './drawIcon';
import { ICON_TYPE } from './IconWrapper';

export const CrossIcon = drawIcon('ui-kit-icon__cross', line(CROSS));
/**
 * The cross is a second outline inside the disc, and `evenodd` turns it into a hole. The stroke is
 * off because the pen's line, 1.5 wide, would narrow that hole.
 */
export const CloseIcon = drawVariants('ui-kit-icon__close', ICON_TYPE.OUTLINED, {
  [ICON_TYPE.OUTLINED]: line('m6 6 12 12m0-12L6 18'),
  [ICON_TYPE.FILLED]: (
    <path
      fill="currentColor"
      fillRule="evenodd"
      stroke="none"
      d="M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0M9.2 8.1 8.1 9.2l2.8 2.8-2.8 2.8 1.1 1.1 2.8-2.8 2.8 2.8 1.1-1.1-2.8-2.8 2.8-2.8-1.1-1.1-2.8 2.8z"
    />
  ),
});
/**
 * An `rx` of 12 rounds the 24 wide square into a full disc. It has no stroke or fill of its own,
 * so its colour has to come from a stylesheet.
 */
export const SeeMoreIcon = drawVariants('ui-kit-icon__see-more-icon', ICON_TYPE.DOUBLE_COLOR, {
  [ICON_TYPE.DOUBLE_COLOR]: (
    <>
      <rect width={24} height={24} rx={12} stroke="none" />
      {line(CHEVRON)}
    </>
  ),
  [ICON_TYPE.OUTLINED]: line(CHEVRON),
});
/**
 * The matrix shrinks the bookmark to 0.6 and moves it by 4.8, which keeps the centre in place: 12
 * * 0.6 + 4.8 = 12. Its line shrinks too, from 1.5 to 0.9.
 */
export const BookmarkIcon = drawVariants('ui-kit-icon__bookmark', ICON_TYPE.OUTLINED, {
  [ICON_TYPE.OUTLINED]: line(BOOKMARK),
  [ICON_TYPE.FILLED]: solid(BOOKMARK),
  [ICON_TYPE.DOUBLE_COLOR]: (
    <>
      <circle cx={12} cy={12} r={12} stroke="none" />
      <path d={BOOKMARK} transform="matrix(.6 0 0 .6 4.8 4.8)" />
    </>
  ),
});
export const MagnifierIcon = drawIcon('ui-kit-icon__search-icon', line(MAGNIFIER));
export const CalendarBlankIcon = drawIcon(
  'ui-kit-icon__calendar-blank-icon',
  line(
    'M6 5.5h12a2 2 0 0 1 2 2v10.5a2 2 0 0 1-2 2h-12a2 2 0 0 1-2-2v-10.5a2 2 0 0 1 2-2zM4 10h16M8.5 3.5V7M15.5 3.5V7',
  ),
);
export const ReloadIcon = drawIcon('ui-kit-icon__reload-icon', line('M5.2 9.5A7.2 7.2 0 1 1 5.2 14.5M4.7 5v4.5h4.5'));
export const DumpsterIcon = drawIcon('ui-kit-icon__dumpster', line(BIN + BIN_RIBS));
export const PinIcon = drawIcon('ui-kit-icon__pin', line(PIN));
export const UnpinIcon = drawIcon('ui-kit-icon__unpin', crossed(line(PIN)));
export const PinListIcon = drawIcon(
  'ui-kit-icon__pin-list',
  line('M4.5 5h7M5.7 5v5L3.5 13.5h9L10.3 10V5M8 13.5V20M15 7h5.5M16 12h4.5M13 17h7.5'),
);
/**
 * Without a class of its own the icon carries just the wrapper's class and the caller's.
 */
export const ArrowLeftIcon = drawIcon(undefined, line('M19 12H5m6-6-6 6 6 6'));
export const ArrowRightIcon = drawIcon(undefined, line('M5 12h14m-6-6 6 6-6 6'));
/**
 * The reload arrow mirrored across the canvas: each x becomes 24 - x, so 5.2 turns into 18.8 and
 * 4.7 into 19.3.
 */
export const ArrowCircledIcon = drawIcon(undefined, line('M18.8 9.5A7.2 7.2 0 1 0 18.8 14.5M19.3 5v4.5h-4.5'));
export const DownloadIcon = drawIcon('ui-kit-icon__download-icon', line(DOWN_TO_TRAY));
/**
 * The arrow starts with an absolute `M`, so it lands in the same place wherever the bubble's path
 * ends.
 */
export const GoToMessageIcon = drawIcon(
  'ui-kit-icon__go-to-message',
  line(`${BUBBLE}M8.5 10.8h7M13 8.3l2.5 2.5-2.5 2.5`),
);
export const ReplyIcon = drawIcon('ui-kit-icon__reply-icon', line(REPLY_ARROW));
export const ForwardIcon = drawIcon('ui-kit-icon__forward-icon', line(FORWARD_ARROW));
export const EditIcon = drawIcon('ui-kit-icon__edit', line(PEN));
export const HamburgerCollapseIcon = drawIcon(
  'ui-kit-icon__hamburger-collapse',
  line('M4 6.5h16M4 12h9M4 17.5h16M19.5 9.5 17 12l2.5 2.5'),
);
export const HamburgerExpandIcon = drawIcon(
  'ui-kit-icon__hamburger-expand',
  line('M4 6.5h16M4 12h9M4 17.5h16M17.5 9.5 20 12l-2.5 2.5'),
);
