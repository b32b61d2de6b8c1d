import { injector } from '../../../core/injector';

const MARKS = {
  '.js-participant-micro': [['micro-off-indicator', 'conferenceToolsMini']],
  '.js-participant-hand': [['hand-rising-on-indicator', 'conferenceToolsMini']],
  '.js-switch-media': [
    ['video', 'participantMedia'],
    ['secondary-video', 'participantMedia'],
  ],
} as const;

/**
 * The mark's element, with its icons if it is to be seen. Measured: icons are most of what a tile costs, and most tiles
 * never show most of them.
 */
export function markOf(tile: HTMLElement, selector: keyof typeof MARKS, isSeen: boolean): HTMLElement {
  const mark = tile.querySelector(selector) as HTMLElement;
  if (isSeen && !mark.firstChild) {
    const registry = injector.get('icon.registry');
    const icons = MARKS[selector].map(([name, namespace]) => registry.get(name, namespace, { color: 'currentColor' }));
    mark.innerHTML = icons.join('');
  }
  return mark;
}
