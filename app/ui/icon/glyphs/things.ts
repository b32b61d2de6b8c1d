import { circle, polygon } from '../drawing';

export const MAGNIFIER = `${circle(11, 11, 5.5)}M15 15l4 4`;
export const BOOKMARK = 'M6.5 6a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2v14L12 16.2 6.5 20z';
export const BUBBLE = 'M6 4.5h12a2 2 0 0 1 2 2V15a2 2 0 0 1-2 2H8l-4 3.5v-14a2 2 0 0 1 2-2z';
export const SHIELD = 'M12 3.5 19 6v5.5a9.7 9.7 0 0 1-7 9 9.7 9.7 0 0 1-7-9V6z';
export const MAP_PIN = 'M5.5 10a6.5 6.5 0 0 1 13 0A16.5 16.5 0 0 1 12 21 16.5 16.5 0 0 1 5.5 10z';
export const MAP_PIN_EYE = circle(12, 10, 2.25);
export const BIN =
  'M4.5 7h15M9 7V5.5A1.5 1.5 0 0 1 10.5 4h3A1.5 1.5 0 0 1 15 5.5V7M6.5 7l.7 11.1a2 2 0 0 0 2 1.9h5.6a2 2 0 0 0 2-1.9L17.5 7';

/** Two ribs in the bin's body. */
export const BIN_RIBS = 'M10.3 11v5M13.7 11v5';
export const PEN = 'M4.5 19.5 5.3 15.3 15.4 5.2a2 2 0 0 1 2.8 0l.6.6a2 2 0 0 1 0 2.8L8.7 18.7zM13.8 6.8l3.4 3.4';
export const PIN = 'M8 4h8M9.5 4v6L6.5 14.5h11L14.5 10V4M12 14.5v6';
export const DOOR_OUT = 'M11 4H6a2 2 0 0 0-2 2v12a2 2 0 0 0 2 2h5m-1-8h10.5m-4-4 4 4-4 4';

/** Body and cap. */
export const PENCIL =
  'M13.6 6.8l3.6 3.6-8.4 8.4a2 2 0 0 1-1 .5l-3 .6a.6.6 0 0 1-.7-.7l.6-3a2 2 0 0 1 .5-1zM15 5.4l.8-.8a2 2 0 0 1 2.8 0l.8.8a2 2 0 0 1 0 2.8l-.8.8z';

/** Half of a chain link that lies level; the other half is this one turned about. */
export const LINK_HOOK = 'M14.5 11.2a3.8 3.8 0 0 1-3.7 4.6H5.3a3.8 3.8 0 0 1 0-7.6H7';

/** The smile and closed eyes of a face that fills the grid. */
export const SMILE = 'M7.2 14.2a5.5 5.5 0 0 0 9.6 0M6.7 10a1.7 1.7 0 0 1 3.3 0M14 10a1.7 1.7 0 0 1 3.3 0';

const TOOTH = [
  [-15, 6.9],
  [-9, 9.2],
  [9, 9.2],
  [15, 6.9],
] as const;

export const GEAR = polygon(
  0.8,
  ...[0, 45, 90, 135, 180, 225, 270, 315].flatMap((middle) =>
    TOOTH.map(([offset, radius]) => {
      const angle = ((middle + offset) * Math.PI) / 180;
      return [12 + radius * Math.cos(angle), 12 + radius * Math.sin(angle)] as const;
    }),
  ),
);

/** On a grid of 32. */
export const CHAT_BUBBLE = 'M11 6h10a5 5 0 0 1 5 5v4a5 5 0 0 1-5 5H10.5L6 24V11a5 5 0 0 1 5-5z';
