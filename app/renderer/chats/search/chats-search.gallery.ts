/*
 * Shows the search results in the gallery with made-up answers instead of a server. `show` signs a
 * user in, renders the view and starts a search for "sav" while `sync` is replaced, so each
 * section's request gets the same `data`. The states differ in which lists that object holds and
 * in the height of the box.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import { loginUserManager } from '../../connection/session';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { GlobalSearchModel } from '../../records/chats';
import { createPageState } from '../pageState';
import { ChatsSearchView } from './ChatsSearchView';

const LONG = 'Константин Константинопольский-Задунайский';
/**
 * Ids count from "0" in each list, which is enough because each section keeps its own map. A hit
 * with an `_id` of its own would keep it.
 */
const listOf = (...hits: object[]) => ({ list: hits.map((hit, index) => ({ _id: String(index), ...hit })) });

/** Without `data` the answers never come. */
function show(place: Element, data?: object, height = 400): ChatsSearchView {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna', type: 1 });
  runServerVersion('1.11.0');
  const state = createPageState();
  const view = new ChatsSearchView({ state });
  view.render().$el.css({ width: 320, height, background: 'var(--basic-color)' }).appendTo(place);

  const { prototype } = GlobalSearchModel;
  const sync = (_method: string, _model: unknown, { success }: { success(answer: object): void }) => {
    // Answering in a microtask lets `fetch` return first, as it would with a real request.
    if (data) queueMicrotask(() => success({ data }));
    return { abort() {} };
  };
  Object.assign(prototype, { sync });
  // Setting the text starts the search synchronously, so the replaced `sync` is needed for this
  // line only and is deleted right after.
  state.set({ isSearching: true, searchString: 'sav' });
  Reflect.deleteProperty(prototype, 'sync');
  return view;
}

/**
 * "sav" is found in a name, then only in a position, then in a name too long for the row. Months
 * count from zero, so the date is 7 March.
 */
const users = listOf(
  { name: 'Savva Petrov', onlineStatus: 1 },
  { name: 'Gustav Berg', position: 'Head of savings', doNotDisturb: true },
  { name: `Savely ${LONG}`, lastSeen: new Date(2026, 2, 7, 9, 5).getTime() },
);

const groups = listOf(
  { name: 'Savings plan', readOnly: 1 },
  { name: 'Design', users: ['Savva Petrov', 'Ben Okafor', LONG], hasGuests: true },
  { name: 'All hands', description: 'Save the date', supportedCallTypes: ['conference'] },
);

/**
 * The prefix of `roomID` has to suit the other fields, since the row derives the chat's type from
 * it. In the second message the hit starts at index 116.
 */
const messages = listOf(
  { roomID: '1-anna-ben', user: { name: 'Ben Okafor', doNotDisturb: true }, message: 'Saved it for you' },
  {
    roomID: '3-design',
    room: { name: LONG },
    message: `${'Much comes first. '.repeat(6)}Then we save the rest for later.`,
  },
  { roomID: '4-anna', message: 'To do: save the slides, book a room, write to everybody who was not there on Friday' },
);

export default {
  states: {
    people: (place) => void show(place, { favorites: listOf({}), users }, 450),
    groups: (place) => void show(place, { groups }, 350),
    messages: (place) => void show(place, { messages }, 350),
    // `undefined` leaves the sections pending, whereas the empty object of the next state does
    // answer, with no hits.
    waiting: (place) => void show(place, undefined, 160),
    'no hits, offline': (place) => void show(place, {}, 160).$('.offline-network').css('display', 'flex'),
  },
} satisfies GalleryPage;
