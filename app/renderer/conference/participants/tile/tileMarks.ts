import { injector } from '../../../core/injector';

const MARKS = {
  '.js-participant-micro': ['micro-off-indicator', 'conferenceToolsMini'],
  '.js-participant-hand': ['hand-rising-on-indicator', 'conferenceToolsMini'],
  '.js-switch-media': ['switch-media', 'participantMedia'],
} as const;

/**
 * The mark's element, with its icon if it is to be seen. Measured: icons are most of what a tile costs, and most tiles
 * never show most of them.
 */
export function markOf(tile: HTMLElement, selector: keyof typeof MARKS, isSeen: boolean): HTMLElement {
  const mark = tile.querySelector(selector) as HTMLElement;
  if (isSeen && !mark.firstChild) {
    const [name, namespace] = MARKS[selector];
    const icon = injector.get('icon.registry').get(name, namespace, { options: { color: 'currentColor' } });
    mark.innerHTML = String(icon);
  }
  return mark;
}
