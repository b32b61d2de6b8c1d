import Backbone from 'backbone';
import type { GalleryPage } from '../../ui/GalleryPage';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { recordCalls } from '../testing/recordCalls';
import { SearchedCallsView } from '.';
import { CallHistorySearchModel } from './search/CallHistorySearchModel';

const calls = recordCalls({ onClose() {} });
const LONG = 'Константин Константинопольский-Задунайский';
const listOf = (...hits: object[]) => ({
  list: hits.map((hit, index) => ({ _id: String(index), created: 1, ...hit })),
});
const lastCall = (status: number, typeDirection = 1) => ({
  callhistory_docs: { _id: 'last', lastConference: { status, typeDirection, started: 1000, ended: 304_000 } },
});

function show(place: Element, data: object, height: number): void {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna', type: 1 });
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
  const { prototype } = CallHistorySearchModel;
  const sync = (_method: string, _model: unknown, { success }: { success(answer: object): void }) => {
    queueMicrotask(() => success({ data }));
    return { abort() {} };
  };
  Object.assign(prototype, { sync });
  const state = new Backbone.Model({ isSearching: true, searchString: 'sav' });
  const { $el } = new SearchedCallsView({ state }).render();
  Reflect.deleteProperty(prototype, 'sync');
  $el.css({ width: 320, height, background: 'var(--basic-color)' }).appendTo(place);
}

const contacts = listOf(
  { name: 'Savva Petrov', onlineStatus: 1, ...lastCall(4) },
  { name: 'Gustav Berg', companyName: 'Savings', doNotDisturb: true, ...lastCall(4) },
  { name: `Savely ${LONG}`, ...lastCall(5) },
);

const groups = listOf(
  { name: 'Savings plan', roomID: '3-plan', usersCount: 12, ...lastCall(5) },
  { name: 'Design', roomID: '3-design', users: ['Savva Petrov', 'Ben Okafor', LONG], usersCount: 7, ...lastCall(5, 2) },
  { name: 'Save the date', roomID: '3-date', supportedCallTypes: ['conference'], ...lastCall(4, 2) },
);

export default {
  states: {
    people: (place) => show(place, { contacts }, 320),
    groups: (place) => show(place, { groups, phones: listOf({ name: '79123456789', type: 2, ...lastCall(6) }) }, 420),
    'a call is running'(place) {
      calls.add('3-plan');
      show(place, { groups }, 320);
    },
    'no hits': (place) => show(place, {}, 160),
  },
} satisfies GalleryPage;
