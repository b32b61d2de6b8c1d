/*
 * Shows the contacts list filled, loading, failed and empty. Each state is reached by setting the
 * collection's page and fetching flag by hand, in the order a real request would change them.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { showContacts } from './contacts.fixture';

const DAY_MS = 86_400_000;

runServerVersion('1.11.0');

const people = [
  { name: 'Ben Okafor', onlineStatus: 1 },
  { name: 'Clara Mendes', lastSeen: Date.now(), mood: { type: 2, text: 'until the end of the summer holidays' } },
  { name: 'Вера Соколова', onlineStatus: 1, doNotDisturb: true },
  { name: 'Farid Rahimi', onlineStatus: 1, inCall: 1, showCallStatus: 1 },
  { name: 'Константин Константинопольский-Задунайский', lastSeen: Date.now() - DAY_MS },
  { name: '<b>Mei Ling Tan</b>' },
].map((person, index) => ({ _id: `user${index}`, ...person }));

/** There is no server here: the list is told how its request went. */
const contacts = (listed: object[], outcome: 'loading' | 'failed' | 'ended') => (place: HTMLElement) => {
  const { collection } = showContacts(place, listed, listed.length > 0 ? 480 : 200);
  collection.incrementPage().setFetching(true);
  // The page was incremented above, so an empty answer makes the sidebar note the end. This comes
  // before the flag drops, because a request that stops without a 'sync' is what the failed state
  // stands for.
  if (outcome === 'ended') collection.trigger('sync', collection, {});
  if (outcome === 'loading') return;
  collection.setFetching(false);
  // fetchNextPage does nothing while this is set, so no real request follows.
  collection.isFetching = true;
};

export default {
  states: {
    people: contacts(people, 'ended'),
    loading: contacts([], 'loading'),
    failed: contacts([], 'failed'),
    nobody: contacts([], 'ended'),
  },
} satisfies GalleryPage;
