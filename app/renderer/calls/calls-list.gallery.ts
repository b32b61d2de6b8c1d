import type { GalleryPage } from '../../ui/GalleryPage';
import { loginUserManager } from '../connection/session';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { recordCalls } from '../testing/recordCalls';
import {
  callIn,
  callWith,
  FINISHED,
  INCOMING,
  MISSED,
  OUTGOING,
  personIn,
  REJECTED,
  showCalls,
} from './testing/sampleCalls';

const LONG = 'Константин Константинопольский-Задунайский';

const calls = recordCalls({ onClose() {} });
loginUserManager.setUser({ _id: 'anna', type: 1 });
runServerVersion('1.11.0');

const past = () => [
  personIn(callWith('Incoming', INCOMING, FINISHED, 303), { onlineStatus: 1 }),
  { ...callWith('Missed', INCOMING, MISSED), missedCount: 3 },
  callWith('Nobody answered', OUTGOING, MISSED),
  callWith('Refused', INCOMING, REJECTED),
  callWith(LONG, OUTGOING, FINISHED, 3723),
  callIn('With guests', { hasGuests: true, supportedCallTypes: ['conference'] }),
];

const RUNNING: Record<string, object> = {
  Ringing: { status: 1, direction: 1 },
  Dialled: { status: 1, direction: 2 },
  'Without me': { status: 2, direction: 1 },
  'My own': { status: 2, direction: 2 },
  Ending: { status: -1, direction: 2 },
};

export default {
  states: {
    'last calls': (place) => void showCalls(place, past(), '480px'),
    async 'running calls'(place) {
      showCalls(
        place,
        Object.keys(RUNNING).map((name) => callIn(name, {}, { missedCount: name === 'Ringing' ? 1 : 0 })),
        '480px',
      );
      for (const [name, call] of Object.entries(RUNNING)) {
        calls.add(`3-${name}`, { created: Date.now() - 83_000, ...call });
      }
      await calls.join('3-My own');
    },
    selecting(place) {
      const { view, collection } = showCalls(place, past(), '480px');
      view.$('.js-rows > li').eq(1).trigger('contextmenu');
      document.querySelector<HTMLElement>('[role="menuitem"]')?.click();
      collection.at(2)?.set({ selected: true });
    },
    empty: (place) => void showCalls(place, [], '200px'),
  },
} satisfies GalleryPage;
