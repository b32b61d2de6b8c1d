import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

const places = [7.6, 14, 20.4];
const dots = places.flatMap((y) => places.map((x) => `<circle cx="${x}" cy="${y}" r=".92"/>`)).join('');

export const ombra = {
  menu: icon(
    { box: 28, classes: 'svg-icon__ombra-menu' },
    `<g><rect class="ombra-menu-background" width="28" height="28" rx="4"/><g stroke="var(--nerlo-menu)" stroke-width="1.83333" stroke-linecap="round" stroke-linejoin="round">${dots}</g></g>`,
  ),
} satisfies IconMap;
