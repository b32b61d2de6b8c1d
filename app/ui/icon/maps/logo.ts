import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

/** Three speech bubbles whose corners meet in the middle, on a grid of 44: lower right, lower left, upper. */
const parts = [
  'M26.5 23.5h7.25a10.25 10.25 0 1 1-10.25 10.25V26.5a3 3 0 0 1 3-3Z',
  'M17.5 23.5h-7.25A10.25 10.25 0 1 0 20.5 33.75V26.5a3 3 0 0 0-3-3Z',
  'M22 0a10.25 10.25 0 0 1 0 20.5h-7.25a3 3 0 0 1-3-3v-7.25A10.25 10.25 0 0 1 22 0Z',
];

function colourMark(id: string, underlay?: string): string {
  return parts
    .map((part, index) => {
      const stop = (offset: number) =>
        `<stop offset="${offset}" stop-color="var(--auth-logo-nerlo-gradient-${index * 2 + offset + 1})"/>`;
      const gradient = `<linearGradient id="${id}-${index}" x1="0" y1="1" x2="0" y2="0">${stop(0)}${stop(1)}</linearGradient>`;
      return `${gradient}${underlay ? `<path d="${part}" fill="${underlay}"/>` : ''}<path d="${part}" fill="url(#${id}-${index})"/>`;
    })
    .join('');
}

const lettering =
  '<text x="41" y="21.5" textLength="112" font-family="Roboto, sans-serif" font-size="15.5" font-weight="500" fill="var(--auth-icon-logo)">NERLO-CORDO</text>';

export const logo = {
  logo: icon({ box: 44, classes: 'svg-icon__logo svg-icon__logo--nerlo' }, colourMark('logo-nerlo', '#FFF')),
  'logo-sidebar-nerlo': icon(
    { box: 44, classes: 'svg-icon__logo svg-icon__logo--sidebar' },
    colourMark('logo-sidebar', '#FFF'),
  ),
  'logo-nerlo-office': icon(
    { box: [25, 24], classes: 'svg-icon__logo svg-icon__logo--nerlo-office' },
    `<g transform="translate(2 1.5) scale(.477)">${colourMark('logo-office')}</g>`,
  ),
  'logo-white': icon(
    { box: 64, classes: 'svg-icon__logo' },
    ({ modification }) =>
      `<path transform="scale(1.454)" d="${parts.join('')}" fill="${modification === 'light' ? 'var(--basic-color)' : '#FFF'}"/>`,
  ),
  'logo-sidebar-nerlo-cordo': icon(
    { box: [154, 32], classes: 'svg-icon__logo svg-icon__logo--nerlo-cordo' },
    `<g class="logo-nerlo-cordo__icon" transform="scale(.727)">${colourMark('logo-wordmark', 'white')}</g><g class="logo-nerlo-cordo__name">${lettering}</g>`,
  ),
} satisfies IconMap;
