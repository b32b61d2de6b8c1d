/*
 * Draws the icons for a participant's video and for switching between sources. The two camera
 * pictures share the turning arrows at the bottom, and the switching icons draw half of a figure
 * and let around repeat it.
 */
import { around, box, circle, contour, edged, FINE_PEN_WIDTH, INK, line, shape, symmetric } from '../drawing';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

const turnArrows = () => shape(contour(symmetric('M3 17a13 13 0 0 0 7 2.7m-1.7-2.2 2 2.2-2.4 1.8')), INK);
const outlined = (path: string) => edged(contour(path, 1), INK, 0.5);

/**
 * In switch-media the square from 2.5 to 8.5 has its partner at 11.5 to 17.5, half a turn about
 * the middle of the box of 20.
 */
export const participantMedia = {
  video: icon(
    { box: 24, classes: 'svg-icon__video-media' },
    () =>
      shape(
        contour('M7 14.5H6a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2h2.5l1-2h5l1 2H18a2 2 0 0 1 2 2v5.5a2 2 0 0 1-2 2h-1'),
        INK,
      ) +
      shape(contour(circle(12, 10, 2.7)), INK) +
      turnArrows(),
  ),
  'secondary-video': icon(
    { box: 24, classes: 'svg-icon__secondary-video-media' },
    () => outlined('M12 11.5V6.5') + outlined('M9.7 8.5 12 6.2l2.3 2.3') + outlined(box(4, 3, 16, 11.5)) + turnArrows(),
  ),
  'switch-media': icon({ box: 20, classes: 'svg-icon__switch-media' }, () =>
    line(around(`${box(2.5, 2.5, 6, 6, 1.5)}M16.5 8.5V7a2 2 0 0 0-2-2h-3m2-2-2 2 2 2`, 2, 20), INK, FINE_PEN_WIDTH),
  ),
  'switch-video': icon({ box: 24, classes: 'svg-icon__switch-video' }, () =>
    shape(contour(around('M4.5 12V8.5a2 2 0 0 1 2-2H19m-2.5-2.7 2.7 2.7-2.7 2.7', 2)) + circle(12, 12, 2.2), INK),
  ),
} satisfies IconMap;
