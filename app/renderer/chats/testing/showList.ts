/*
 * Mounts a chat list view on a fresh collection and page state. The entries are filled in before
 * the view exists, so its first render has them already, and `remove` takes down both view and
 * collection.
 */
import { type ChatAttributes, ChatsCollection } from '../../records/chats';
import { answerOf } from '../../records/chats/chats.fixture';
import { ChatListView } from '../list/ChatListView';
import { createPageState } from '../pageState';

/**
 * With `remove: false` a further call adds to the chats already there instead of replacing them.
 */
export const addEntries = (collection: ChatsCollection, entries: ChatAttributes[]) =>
  collection.set(answerOf(entries) as never, { parse: true, remove: false });

/** A list that has all its chats, and asks no server for more. */
export function showList(place: Element, entries: ChatAttributes[], height = '544px') {
  const [collection, state] = [new ChatsCollection(), createPageState()];
  collection.isReachedToEnd = true;
  addEntries(collection, entries);
  const view = new ChatListView({ collection, state });
  view.$el.css({ width: 320, height, background: 'var(--basic-color)' });
  place.append(view.render().el);
  const remove = () => {
    view.remove();
    collection.release();
  };
  return { collection, state, view, scroller: view.$('.js-scroll')[0] as HTMLElement, remove };
}
