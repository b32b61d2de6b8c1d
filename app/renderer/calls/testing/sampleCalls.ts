import Backbone from 'backbone';
import type { CallHistoryChatAttributes } from '../../records/calls';
import type { ChatRoom, ChatUser } from '../../records/chats';
import { answerOf, groupEntry, privateEntry } from '../../records/chats/chats.fixture';
import { CallHistoryCollection } from '../tab/CallHistoryCollection';
import { CallsSidebarView } from '../tab/CallsSidebarView';

export const [INCOMING, OUTGOING] = [1, 2];
export const [MISSED, FINISHED, REJECTED] = [4, 5, 6];

type Fields = Partial<CallHistoryChatAttributes>;

const lastCall = (typeDirection: number, status: number, seconds = 0): Fields => ({
  lastUpdate: Date.now(),
  lastConference: { typeDirection, status, started: 1000, ended: 1000 + seconds * 1000 },
});

export const callWith = (name: string, ...[direction, status, seconds]: Parameters<typeof lastCall>) =>
  ({ ...privateEntry(name), ...lastCall(direction, status, seconds) }) as Fields;

export const callIn = (name: string, room: ChatRoom = {}, fields: Fields = {}) =>
  ({ ...groupEntry(name, {}, room), ...lastCall(INCOMING, FINISHED, 754), ...fields }) as Fields;

export const personIn = (entry: Fields, user: ChatUser): Fields => ({ ...entry, user: { ...entry.user, ...user } });

/** Newest first. */
export const manyCalls = (count: number, from = 0): Fields[] =>
  Array.from({ length: count }, (_none, index) => {
    const entry = index % 5 ? callWith(String(from + index), INCOMING, FINISHED, index) : callIn(String(from + index));
    return { ...entry, lastUpdate: 1_700_000_000_000 - (from + index) * 60_000 };
  });

/** The list with its rows, which asks no server for more. */
export function showCalls(place: Element, entries: Fields[], height = '544px') {
  const collection = new CallHistoryCollection();
  const state = new Backbone.Model({ isSearching: false });
  collection.isReachedToEnd = true;
  const addPage = (page: Fields[]) => collection.set(answerOf(page) as never, { parse: true, remove: false });
  addPage(entries);
  const view = new CallsSidebarView({ collection, state });
  view.$el.css({ width: 320, height, background: 'var(--basic-color)' });
  place.append(view.render().el);
  const remove = () => {
    view.remove();
    collection.release();
  };
  return { collection, state, view, addPage, remove, scroller: view.$('.js-scroll')[0] as HTMLElement };
}
