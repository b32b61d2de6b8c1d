import type Backbone from 'backbone';

const MINUTE_MS = 60_000;

/**
 * For texts that depend on what day it is, as "last seen at 18:02" does. It lasts as long as the view.
 * One long timer would stand still while the machine sleeps, and miss the morning.
 */
export function redrawEachDay(view: Pick<Backbone.Events, 'once'>, redraw: () => void): void {
  let shownDay = new Date().toDateString();
  const timer = window.setInterval(() => {
    const today = new Date().toDateString();
    if (today !== shownDay) redraw();
    shownDay = today;
  }, MINUTE_MS);
  view.once('remove', () => clearInterval(timer));
}
