/*
 * Shows message rows in their various forms as named gallery states. Each state ends up in
 * `inChat`, which prepares the given element, creates `Rows` in it and lets a callback fill them.
 * Records come from `said` and `happened`, and the order of the calls is the order on the page.
 * The state with attachments has to load its picture first, so it calls the wrapped function
 * itself.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { appStateManager } from '../core/app-state';
import { CHAT_TYPES } from '../core/consts';
import { MESSAGE_TYPE } from '../records/messages';
import { CARD, DOCUMENT, FORWARDED, quoting, withFile } from '../records/messages/messages.fixture';
import { NewMessagesDividerView } from '.';
import { chatWith, OWN, Rows } from './messages.fixture';
import { ben, PLACE, photo, REPORT, reactions, STICKER, said, vera } from './testing/samples';

/**
 * `serviceMessage` is spread last, so a state can replace the sender or the text. The call event
 * does so with a `userFrom` that holds just a status and a direction, and nothing of Benjamin is
 * merged into it.
 */
const happened = (serviceMessage: object) =>
  said('', { type: MESSAGE_TYPE.SERVICE, serviceMessage: { userFrom: ben.user, text: 'Weekly', ...serviceMessage } });

/**
 * `chat` is a factory and not a model, so every showing gets a chat of its own and no change
 * carries over. Without it `Rows` receives undefined and falls back to its default group.
 */
function inChat(fill: (rows: Rows, place: HTMLElement) => unknown, chat?: () => ReturnType<typeof chatWith>) {
  return (place: HTMLElement) => {
    // The version lives in a manager shared by the whole app, not in the chat, so it is set anew
    // before any row is built.
    appStateManager.setSystemInfo([{ name: 'ss', instanceList: [{ status: 'UP', version: '1.10.4' }] }]);
    // `minmax(0, 1fr)` lets the column become narrower than its content. With a plain `1fr` the
    // unbroken word of 160 letters could widen the grid beyond its place.
    place.style.cssText = `display: grid; grid-template-columns: minmax(0, 1fr); gap: 6px; padding: 16px 40px;
      background: var(--chat-ground); contain: paint`;
    fill(new Rows(place, chat?.()), place);
  };
}

export default {
  states: {
    Texts: inChat((rows) => {
      // Offsets count characters from zero: 0 + 4 covers "Anna", 10 + 8 covers "checkout" and 50 +
      // 8 covers "#release". Whoever edits the sentence has to move them along. The web address
      // has no entity here.
      const entities = [
        { type: 1, offset: 0, length: 4, userId: 'anna', userName: 'Anna' },
        { type: 8, offset: 10, length: 8 },
        { type: 2, offset: 50, length: 8 },
      ];
      rows.show(
        said('Morning!'),
        said('Anna, the checkout is on shop.example.com/basket. #release', { entities }),
        said('The hard part is what to do when a price changes while the basket waits. '.repeat(3), { reactions }),
      );
      rows.show(said('Read', OWN, { seenByCount: 1 }), said('Sent, and pinned', OWN, { pinnedForAll: 1 }));
      rows.show(said('Changed\nover two lines', OWN, { lastUpdated: 1 }));
      rows.show(said('On its way', OWN, { isSending: true }), said('Never arrived', OWN, { isFailed: true }));
      rows.show(said('صباح الخير! هل يمكننا مراجعة صفحة الدفع غدًا؟\nشكرًا', { user: vera }), said('w'.repeat(160)));
    }),
    'Replies and forwards': inChat((rows) => {
      // `said` advances a shared minute, so a question built first is older than its reply. The
      // nested calls below keep that order too, because arguments are evaluated before the outer
      // `said` runs.
      const question = said('Can we go through the checkout tomorrow at eleven? '.repeat(5), { user: vera });
      rows.show(said('Eleven is good.', OWN, quoting(question)));
      rows.show(
        said('Which one?', quoting(said(undefined, REPORT))),
        said('See you there', quoting(said('Café', PLACE))),
        said('I know her', quoting(said(CARD, { type: MESSAGE_TYPE.CONTACT }))),
        said('Nice', quoting(said('/missing.png', STICKER))),
        said('What was that?', { senderType: 3, repliedMessageId: null }),
        said('В субботу стенды будут недоступны.', FORWARDED, { forwardFromUser: vera, forwardFromCreatedAt: 1.77e12 }),
      );
    }),
    async Attachments(place) {
      // The filling callback runs synchronously and nobody awaits it, so the picture has to be
      // ready beforehand. Both rows below share the one object.
      const picture = await photo();
      inChat((rows) => {
        rows.show(said(undefined, picture, { reactions }));
        rows.show(said('The new logo, fresh from the desk. What do you think?', picture, OWN));
        rows.show(
          said(undefined, REPORT),
          said('Please read by Friday', REPORT),
          said('The café on the square', PLACE),
        );
        rows.show(said(undefined, OWN, withFile('audio/mpeg', { metaData: { totalSeconds: 14 } })));
        rows.show(said(CARD, { type: MESSAGE_TYPE.CONTACT }), said('/missing.png', STICKER));
        rows.show(said('Figures', OWN, { type: MESSAGE_TYPE.NERLODOCUMENT, nerloDocument: DOCUMENT }));
        // `user: undefined` does take Benjamin away, because `Object.assign` copies undefined
        // values as well. The record is thus left without a sender.
        rows.show(said('?', { type: 99 }), said('?', { user: undefined }));
      })(place);
    },
    Selecting: inChat((rows) => {
      // `show` returns the view of its first record, so the second row of this block stays
      // unselected. The selection is shared by the blocks, and the next line adds to it.
      rows.show(said('This one is selected'), said('This one is not')).selectMessage();
      rows.show(said('And this one is', OWN)).selectMessage();
    }),
    'Saved messages': inChat(
      (rows) => rows.show(said('A saved copy', OWN, FORWARDED, { forwardFromUser: vera, forwardRoomID: '3-weekly' })),
      () => chatWith({ chatType: CHAT_TYPES.PERSONAL }),
    ),
    Events: inChat((rows, place) => {
      rows.announce(happened({ actionType: 3, users: [vera] }));
      rows.announce(happened({ actionType: 14 }));
      rows.announce(happened({ actionType: 9, userFrom: { status: 4, typeDirection: 1 } }));
      rows.announce(happened({ actionType: 10, maxConferenceDuration: 3600 }));
      // The divider is not made from a record, so it goes into the place by hand. `announce`
      // appends to the same element, which keeps the divider between the notices around it.
      place.append(new NewMessagesDividerView().render().el);
      rows.announce(happened({ actionType: 22, message: said('Release on Friday') }));
      rows.announce(happened({ actionType: 16 }));
    }),
  },
} satisfies GalleryPage;
