export const SHEET = 'M13.5 3.5h-6a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2h9a2 2 0 0 0 2-2v-10zM13.5 3.5v3a2 2 0 0 0 2 2h3';

/** The fold of the filled sheet, set off from it by a gap. */
const SOLID_FOLD = 'M13.75 3 19 8.5h-3.75a1.5 1.5 0 0 1-1.5-1.5z';
export const SOLID_SHEET = `M7 2.75h5.5V7a2.75 2.75 0 0 0 2.75 2.75h4V19A2.25 2.25 0 0 1 17 21.25H7A2.25 2.25 0 0 1 4.75 19V5A2.25 2.25 0 0 1 7 2.75z${SOLID_FOLD}`;

/** A sheet whose upper right corner is cut off, and the flap that lies folded over it. */
export function foldedSheet(x: number, y: number, width: number, height: number) {
  const cut = Math.round(width / 3);
  const radius = Math.round(width / 8);
  const bend = `a${radius} ${radius} 0 0 1`;
  const edge = `M${x + width - cut} ${y}l${cut} ${cut}`;
  return {
    sheet: `${edge}V${y + height - radius}${bend} ${-radius} ${radius}H${x + radius}${bend} ${-radius} ${-radius}V${y + radius}${bend} ${radius} ${-radius}z`,
    flap: `${edge}h${radius - cut}${bend} ${-radius} ${-radius}z`,
  };
}

/** On a grid of 30 by 36. */
export const FILE_SHEET = foldedSheet(0, 0, 30, 36);
