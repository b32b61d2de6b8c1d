/*
 * Checks merging a late answer: `isMuted` went 0, 1, 0 while noted and keeps 0, whereas `pinned`
 * changed after `stop` and takes the answer's 2.
 */
import Backbone from 'backbone';
import { expect, test } from 'vitest';
import { noteChanges } from '.';

test('a late answer takes back nothing that has changed since, not even what has come back to where it was', () => {
  const chat = new Backbone.Model({ isMuted: 0, pinned: 1 });
  const news = noteChanges(chat);
  chat.set({ isMuted: 1 });
  chat.set({ isMuted: 0 });
  news.stop();
  chat.set({ pinned: 3 });
  expect(news.over({ isMuted: 1, pinned: 2 })).toEqual({ isMuted: 0, pinned: 2 });
});
