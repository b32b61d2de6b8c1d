import type Backbone from 'backbone';
import { useEffect, useState } from 'react';

const MINUTE_MS = 60_000;

/** One long timer would stand still while the machine sleeps, and miss the morning. Answers the way to stop. */
function onEachDay(redraw: () => void): () => void {
  let shownDay = new Date().toDateString();
  const timer = window.setInterval(() => {
    const today = new Date().toDateString();
    if (today !== shownDay) redraw();
    shownDay = today;
  }, MINUTE_MS);
  return () => clearInterval(timer);
}

/** For texts that depend on what day it is, as "last seen at 18:02" does. It lasts as long as the view. */
export function redrawEachDay(view: Pick<Backbone.Events, 'once'>, redraw: () => void): void {
  view.once('remove', onEachDay(redraw));
}

/** The same for a component. */
export function useRedrawEachDay(): void {
  const [, redraw] = useState({});
  useEffect(() => onEachDay(() => redraw({})), []);
}
