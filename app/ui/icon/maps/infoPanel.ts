/*
 * Draws the icons of the information panel and of the conference tabs. The panel icons mostly
 * combine ready glyphs with a few strokes in PANEL_INK, and the tab icons share one form so that
 * the resting and active pictures keep the same box. Where a picture has several states, variants
 * takes the resting icon first and the named alternatives after it. Small helpers build the
 * pictures that differ between states only in colour, width or turn.
 */
import {
  box,
  centred,
  circle,
  contour,
  EVEN_ODD,
  edged,
  element,
  FINE_PEN_WIDTH,
  group,
  INK,
  line,
  MUTE,
  PANEL_INK,
  PEN_WIDTH,
  pen,
  placed,
  shape,
  symmetric,
  WHITE,
} from '../drawing';
import {
  BIN,
  BLOCK_ARROW,
  BLOCK_PLUS,
  CHEVRON,
  DOOR_OUT,
  GEAR,
  HEAD,
  PAIR,
  PERSON,
  PLUS,
  SHOULDERS,
  SOLID_PAIR,
} from '../glyphs';
import { type IconForm, icon, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';

const REQUEST_INK = 'var(--blue-1800)';
/**
 * Ties the mask element to the url(#...) that uses it; the two must stay equal or the mask has no
 * effect.
 */
const REQUEST_MASK = 'conference-requests-inside';
const tabForm: IconForm = { box: 20, callerClass: 'dropped' };

/**
 * The state goes only into the class name, and the turn decides where the chevron points: 90 and
 * -90 are half a turn apart, so the two states point opposite ways. The chevron sits at x = 9.8,
 * about the middle of the space between the left edge at 3.5 and the divider at 16.
 */
function panelSwitch(state: string, turn: number): IconTemplate {
  return icon(
    { box: 24, classes: `svg-icon__info-panel svg-icon__info-panel--${state}` },
    () =>
      line(`${box(3.5, 3.5, 17, 17, 2.5)}M16 3.5v17`, INK) +
      line(placed(CHEVRON, { x: 9.8, y: 12, turn, scale: 0.85 }), INK),
  );
}

function joinRequest(color: string, width: number): string {
  return line(placed(PERSON, { x: 10, y: 12 }) + placed(PLUS, { x: 19, y: 7.5, scale: 0.55 }), color, width);
}

/**
 * Without a fill the shapes inherit from the group around them. The resting conference-requests
 * icon relies on that: it calls this once in white for the mask and once bare under a pen 2.4
 * wide. The mask lets through only what lies inside the shapes, so the outer half of each stroke
 * is cut off and 1.2 remains inside.
 */
function requestShapes(fill?: string): string {
  // Head and shoulders share one placement, which keeps them together when the figure is moved.
  const person = { x: 8.3, y: 10.3, scale: 0.85 };
  return [placed(BLOCK_PLUS, { x: 16, y: 6, scale: 0.62 }), placed(HEAD, person), placed(SHOULDERS, person)]
    .map((part) => shape(part, fill))
    .join('');
}

/**
 * The three dots of shared-chats are centred on (14.5, 8.25), the middle of a bubble that runs
 * from 8 to 21 across and from 3.5 to 13 down. The empty access-requests picture is a box of 24
 * shown at size 49, so its pen width of 1 comes out at about 2.
 */
export const infoPanel = {
  notification: icon(
    { box: 24 },
    () =>
      line('M6.5 10a5.5 5.5 0 0 1 11 0v3.5l2 3.5h-15l2-3.5zM12 3v1.5', PANEL_INK) +
      shape('M9.8 18.8a2.2 2.2 0 0 0 4.4 0z', WHITE, pen(PANEL_INK, FINE_PEN_WIDTH)),
  ),
  settings: icon({ box: 24 }, () => shape(contour(GEAR + circle(12, 12, 2.8)), PANEL_INK)),
  'room-leave': icon({ box: 24 }, () => edged(contour(DOOR_OUT), PANEL_INK, 0.05)),
  'room-delete': icon({ box: 24 }, () =>
    shape(
      contour(centred(BIN, 24, 1.08)) + contour('M9.4 10.5l.2 6.5M12 10.5V17m2.6-6.5-.2 6.5', FINE_PEN_WIDTH),
      PANEL_INK,
    ),
  ),
  'shared-chats': icon(
    { box: 24, root: () => ({ 'xmlns:xlink': 'http://www.w3.org/1999/xlink' }) },
    () =>
      shape(contour('M10 3.5h9a2 2 0 0 1 2 2V16l-3.3-3H10a2 2 0 0 1-2-2V5.5a2 2 0 0 1 2-2z'), PANEL_INK) +
      shape(contour('M5.5 8.5H5a2 2 0 0 0-2 2V21l3.3-3H14a2 2 0 0 0 2-2v-.5'), PANEL_INK) +
      shape([11.5, 14.5, 17.5].map((x) => circle(x, 8.25, 0.95)).join(''), PANEL_INK),
  ),
  'share-contact': icon({ box: 24 }, () => line(BLOCK_ARROW, PANEL_INK)),
  switch: variants(panelSwitch('close', 90), { open: panelSwitch('open', -90) }),
  'group-members': icon({ box: 24 }, () => line(PAIR, PANEL_INK)),
  'group-call-type': icon({ box: 30 }, () => {
    // Both figures are drawn around x = 12 and joined before centred moves and enlarges them, so
    // their spacing scales with them.
    const behind = symmetric('M8.2 5.6A2.6 2.6 0 1 0 6 9.6m.5 3a4.3 4.3 0 0 0-4.3 3.9');
    const inFront = `${circle(12, 10.5, 3)}M6.5 20a4.5 4.5 0 0 1 4.5-4h2a4.5 4.5 0 0 1 4.5 4`;
    return line(centred(behind + inFront, 30, 1.15), PANEL_INK, 1.4);
  }),
  back: icon({ box: [9, 16], size: [6, 11] }, () =>
    shape('M7 .4a1.1 1.1 0 0 1 1.6 1.5L2.7 8l5.9 6.1A1.1 1.1 0 0 1 7 15.6L.4 8.8a1.1 1.1 0 0 1 0-1.6z', INK, EVEN_ODD),
  ),
  'access-requests': variants(
    icon({ box: 24 }, () => joinRequest(PANEL_INK, PEN_WIDTH)),
    { empty: icon({ box: 24, size: 49 }, () => joinRequest(MUTE, 1)) },
  ),
  'conference-members': variants(
    icon(tabForm, () => line(centred(PAIR, 20), 'currentColor', FINE_PEN_WIDTH)),
    { active: icon(tabForm, () => SOLID_PAIR.map((part) => shape(centred(part, 20), 'currentColor')).join('')) },
  ),
  'conference-requests': variants(
    icon(
      tabForm,
      () =>
        element('mask', { id: REQUEST_MASK }, requestShapes(WHITE)) +
        group({ ...pen(REQUEST_INK, 2.4), mask: `url(#${REQUEST_MASK})` }, requestShapes()),
    ),
    { active: icon(tabForm, () => requestShapes(REQUEST_INK)) },
  ),
} satisfies IconMap;
