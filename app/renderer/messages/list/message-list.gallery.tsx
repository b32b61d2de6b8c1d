/*
 * Sample pages of the message list for the gallery: texts, pictures, files and cards, outgoing
 * messages, the loading state, and the dialog of a contact card. Most states build raw records
 * with said, which takes a text and any number of partial records, and pass them to list. That
 * turns them into local messages and draws them in a SampleList of a given height. Unknown types
 * and a file message without its file are among them, to show what stands in for such rows.
 */
import _ from 'underscore';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { AvailabilityFeaturesStore, type ServerInfo } from '../../connection/system';
import { parseVcard } from '../../core/helpers';
import { MESSAGE_TYPE, transformMessageToLocalTypes } from '../../records/messages';
import { CARD, DOCUMENT, FORWARDED, person, quoting, withFile } from '../../records/messages/messages.fixture';
import { PLACE, photo, REPORT, reactions, STICKER, said, vera } from '../testing/samples';
import { MessageModalContact } from './contact/MessageModalContact';
import { SampleList, type SampleListProps } from './list.fixture';

const VERA = { userID: 'vera', user: { ...person('vera'), ...vera } };
const FROM_VERA = { ...FORWARDED, forwardFromUser: VERA.user, forwardFromCreatedAt: 1.77e12 };
/**
 * Spread over the context of each row, so these three fields hold whatever the row's place in a
 * run.
 */
const OUTGOING = { direction: 'outgoing', isAvatarVisible: false, isGoToMessageVisible: false } as const;

function list(height: number, records: object[], props?: Partial<SampleListProps>) {
  // The store is shared by the page, so the version is set before each list and not left to
  // whatever was drawn earlier.
  AvailabilityFeaturesStore.getState().init({ version: '1.10.4' } as ServerInfo);
  return <SampleList height={height} messages={records.map(transformMessageToLocalTypes)} {...props} />;
}

export default {
  states: {
    Texts() {
      // Offsets count characters from the start of the text: "Anna" is 0 to 4, and "#release"
      // begins at 26 and is 8 long. A change to the text has to move them.
      const entities = [
        { type: 1, offset: 0, length: 4, userId: 'anna', userName: 'Anna' },
        { type: 2, offset: 26, length: 8 },
      ];
      // About 255 characters, far more than a quote needs, to show how a long one is fitted in.
      const question = said('Can we go through the checkout tomorrow at eleven? '.repeat(5), VERA);
      return list(740, [
        said('Anna, the checkout is up. #release', { entities, pinnedForAll: 1 }),
        said('The hard part is what to do when a price changes while the basket waits. '.repeat(2), { reactions }),
        said('Changed\nover two lines', { lastUpdated: 1 }),
        said('صباح الخير! هل يمكننا مراجعة صفحة الدفع غدًا؟\nشكرًا', VERA),
        said('w'.repeat(120), VERA),
        said('Eleven is good.', quoting(question)),
        said('What was that?', { senderType: 3, repliedMessageId: null }),
        said('В субботу стенды будут недоступны.', FROM_VERA),
      ]);
    },
    async Pictures() {
      const picture = await photo();
      // The video borrows the photo's stored file name for its preview, which is why the photo has
      // to be awaited first.
      const metaData = { videoPreviewUri: picture.file.file.name, duration: '00:42', frame: { width: 16, height: 9 } };
      return list(1460, [
        said(undefined, picture, { reactions }),
        said('The new logo, fresh from the desk. What do you think?', picture),
        said(undefined, withFile('video/mp4', { metaData }), FROM_VERA),
        said(undefined, withFile('image/png'), VERA),
        said('The café on the square', PLACE, VERA),
        said('/missing.png', STICKER, { reactions }),
        said('Lovely', quoting(said(undefined, picture, VERA))),
      ]);
    },
    'Files and cards': () =>
      list(700, [
        said(undefined, REPORT),
        said('Please read by Friday', REPORT, { reactions }),
        said(undefined, withFile('audio/mpeg', { metaData: { totalSeconds: 14 } }, { originalName: 'Jingle.mp3' })),
        said(CARD, { type: MESSAGE_TYPE.CONTACT }, VERA),
        said(undefined, { type: MESSAGE_TYPE.NERLODOCUMENT, nerloDocument: DOCUMENT }, VERA),
        said('?', { type: 99 }),
        said('?', { type: MESSAGE_TYPE.FILE }),
      ]),
    Outgoing: () => list(180, [said('Read', { seenByCount: 1 }), said('Sent')], { context: OUTGOING }),
    Loading: () => list(220, [], { isLoading: true }),
  },
  scenes: {
    card() {
      // Gives the bare number a type and adds a typed email, so that the dialog shows the labels
      // for work. If CARD lost its "TEL:112", replace would change nothing and the labels would
      // quietly be missing.
      const card = CARD.replace('TEL:112', 'TEL;TYPE=work:112\nEMAIL;TYPE=work:vera.lind@example.com');
      return <MessageModalContact isOpen vCard={parseVcard(card)} onClose={_.noop} />;
    },
  },
} satisfies GalleryPage;
