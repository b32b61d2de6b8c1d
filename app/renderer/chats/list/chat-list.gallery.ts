/*
 * Supplies a gallery with sample chat lists: people, rooms, running activities, an empty list, and
 * two scenes reached by acting on a drawn list. Each of them goes through `show`, which sets the
 * user and the server version before the list is built. Events and clicks come afterwards, because
 * they need rows that exist.
 */
import Backbone from 'backbone';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import type { ChatAttributes } from '../../records/chats';
import { followConferences } from '../../records/chats';
import { groupEntry, onBus, privateEntry } from '../../records/chats/chats.fixture';
import { fileOf, said, sent } from '../testing/sampleRows';
import { showList } from '../testing/showList';

/**
 * Long enough, as a name and twice over as a message, to show what a row does with text that does
 * not fit.
 */
const LONG = 'Константин Константинопольский-Задунайский';

/**
 * Takes a function so that the entries are made only after the user and the version are set, and
 * anew for each list.
 */
function show(place: Element, entries: () => ChatAttributes[], height = '480px') {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna', type: 1 });
  runServerVersion('1.11.0');
  return showList(place, entries(), height);
}

/**
 * Most names say which mark the row shows. The `pin-swap` scene picks entries 0 and 5 by position,
 * so reordering these changes that scene.
 */
const marks = () => [
  privateEntry('Online, open', { ...said('Coffee first?'), pinned: 1 }, { onlineStatus: 1 }),
  privateEntry('Delivered', sent('On my way'), { doNotDisturb: true }),
  privateEntry('Read', { ...sent('On my way'), lastOutgoingMessageSeenBy: 1 }, { mood: { type: 2 } }),
  privateEntry('Failed', sent('On my way', { isFailed: true }), { avatar: { thumbnail: { nameOnServer: 'lost' } } }),
  privateEntry(
    'Uploading',
    sent('', { ...fileOf('text/csv'), isSending: true, isFileUploading: true, fileUploadProgress: 60 }),
  ),
  privateEntry(LONG, { ...said(`${LONG} ${LONG}`, { senderType: 2 }), unreadCount: 120 }),
];

/**
 * Entry 2 is also used by `pin-swap`.
 */
const rooms = () => [
  groupEntry('Mentioned', { ...said('Anna, have a look'), unreadCount: 3, unreadMentionsCount: 1 }),
  groupEntry('Muted', { ...said('', fileOf('video/mp4')), isMuted: 1, unreadCount: 6, unreadMentionsCount: 1 }),
  groupEntry('Channel', { ...said('', fileOf('image/png')), isReadOnly: 1 }),
  groupEntry('Guests', { ...said('', { type: 3 }) }, { hasGuests: true, supportedCallTypes: ['conference'] }),
  groupEntry('Waiting', { waitingForJoinApprove: 1 }),
  groupEntry('Phones only', said('Secret'), { mobileOnlyMessageAccess: 1 }),
];

/**
 * The names `Typing` and `Calling` become the rooms `3-Typing` and `3-Calling`, which the `doings`
 * state addresses below; rename them together.
 */
const doings = () => [
  groupEntry('Typing', said('Hi')),
  groupEntry('Calling', { ...said('Join us'), unreadCount: 1 }),
  privateEntry('Draft', { draftMessage: { message: 'About Friday' } }),
  privateEntry('Sticker', said('', { type: 5 })),
  privateEntry('Contact', said('', { type: 4 })),
  privateEntry('Sound', said('', fileOf('audio/mpeg'))),
];

export default {
  states: {
    // Marks as open the chat that is first in the collection's order, which need not be the first
    // entry given.
    people: (place) => void show(place, marks).collection.order.slice(0, 1)[0]?.set({ isActive: true }),
    rooms: (place) => void show(place, rooms),
    doings(place) {
      show(place, doings);
      // Two people type in the same room, so the row has to deal with more than one name.
      for (const userName of ['Vera', 'Ben'])
        onBus('MESSAGE_TYPING', { roomID: '3-Typing', userID: userName, userName, type: 1, action: 'typing' });
      // Created 83,000 ms ago, so the call is already 1 minute 23 seconds old when it is drawn.
      followConferences(new Backbone.Collection([{ roomID: '3-Calling', status: 2, created: Date.now() - 83_000 }]));
    },
    'empty and offline': (place) =>
      void show(place, () => [], '200px')
        .view.$('.offline-network')
        .css('display', 'flex'),
  },
  scenes: {
    'several-chats'(place) {
      const { view } = show(place, rooms, '580px');
      // The order counts: the choice must begin before the switch is of use, and the switch must
      // be on before the second checkbox is ticked.
      channel('chats-channel').trigger(APP_EVENTS.MESSAGE_FORWARD_START, []);
      view.$('.js-switch')[0]?.click();
      view.$('.checkbox__label')[1]?.click();
    },
    'pin-swap'(place) {
      const entries = () => [marks()[0], marks()[5], groupEntry('All hands', {}, { usersCount: 150 }), rooms()[2]];
      // Sets `pinned` on all four entries, whatever they had, and leaves only `Fifth` unpinned.
      show(place, () => [...entries().map((entry) => ({ ...entry, pinned: 1 })), groupEntry('Fifth')]);
      // The refusal names `Fifth` by its entry id, and the list answers it with a popup.
      onBus('CHAT_PINNING_FAILED', { chatId: 'entry-Fifth', code: 4000133 });
    },
  },
} satisfies GalleryPage;
