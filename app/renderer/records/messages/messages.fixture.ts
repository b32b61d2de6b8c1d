/*
 * Supplies sample records for the message tests, along with a compact view of a message history.
 * Times are counted in minutes from one fixed morning, and ids, creation times and the outline all
 * use that scale. Most builders return partial fields, meant to be spread over a complete text
 * message.
 */
import { encryptText } from '../../core/cipher';
import { MESSAGE_TYPE, MessageBlockModel, type MessageRecord, type MessagesCollection } from '.';

export const ROOM = '3-weekly';
/**
 * Ten o'clock on 10 March 2026, as months count from zero. It is local time, so minute 840 is
 * midnight in whatever zone the tests run.
 */
const MORNING = new Date(2026, 2, 10, 10).getTime();
const MINUTE_MS = 60_000;

export function person(id: string) {
  const picture = { nameOnServer: `${id}.png` };
  return { _id: id, name: `Name of ${id}`, color: '0x336699', isDeleted: 0, avatar: { picture, thumbnail: picture } };
}

export const timeAt = (minute: number) => MORNING + Math.round(minute * MINUTE_MS);

/**
 * Eight hex digits of seconds and sixteen of milliseconds make 24 characters, which sort by time.
 * Two messages of the same minute share an id.
 */
export function idAt(minute: number): string {
  const seconds = Math.floor(timeAt(minute) / 1000);
  return seconds.toString(16) + timeAt(minute).toString(16).padStart(16, '0');
}

/** A sound text message of Ben's, so many minutes after ten o'clock. */
export function messageAt(minute: number, fields: object = {}): MessageRecord & { _id: string } {
  // Read ahead of the spread so that the user matches the userID: overriding userID with "vera"
  // also brings vera's name and picture.
  const { userID = 'ben' }: MessageRecord = fields;
  return {
    _id: idAt(minute),
    localID: `_ ${minute}`,
    roomID: ROOM,
    created: timeAt(minute),
    type: MESSAGE_TYPE.TEXT,
    senderType: 1,
    silent: 0,
    seenByCount: 0,
    mentionedUserId: null,
    userID,
    user: person(userID),
    message: 'Hello',
    entities: [],
    pinnedForAll: 0,
    pinnedForSelf: 0,
    ...fields,
  };
}

export const saying = (text: string) => ({ message: encryptText(text) });

/**
 * The overrides come last, so a name given as undefined stands for a file that is not stored.
 */
export function withFile(mimeType: string | undefined, rest: object = {}, file: object = {}) {
  const stored = { id: 'f', name: 'webdav/files/a', originalName: 'Plan.bin', size: 2048, mimeType, ...file };
  return { type: MESSAGE_TYPE.FILE, message: undefined, file: { file: stored, ...rest } };
}

export const quoting = (quoted: MessageRecord) => ({
  senderType: 3,
  repliedMessageId: quoted._id,
  repliedMessage: quoted,
});

export const FORWARDED = {
  senderType: 2,
  forwardFromUserId: 'vera',
  forwardFromUser: person('vera'),
  forwardFromCreatedAt: 5,
};

/**
 * Two numbers, so that a test can tell whether the first is taken.
 */
export const CARD = 'BEGIN:VCARD\nVERSION:3.0\nFN:Vera Lind\nTEL:79161234567\nTEL:112\nEND:VCARD';

export const DOCUMENT = {
  id: 7,
  name: 'Budget',
  mimeType: 'application/vnd.ms-excel',
  links: [{ id: 'read-link', accessType: 0, hasPassword: 0 }],
};

export const serviceAt = (minute: number, serviceMessage: object = { actionType: 2, userFrom: person('ben') }) =>
  messageAt(minute, { type: MESSAGE_TYPE.SERVICE, serviceMessage });

/** The days in the order of the calendar; in each, a list of minutes for a sender block, else "divider" or "service". */
export function outline(history: MessagesCollection): unknown[][] {
  // The reverse of timeAt: a message created at 10:05 reads as 5.
  const minuteOf = (created = 0) => (created - MORNING) / MINUTE_MS;
  return history
    .sortBy((day) => day.get('timestamp'))
    .map((day) =>
      day.messageBlocks.map((block) => {
        if (block instanceof MessageBlockModel) return block.messages.map((each) => minuteOf(each.get('created')));
        return block.has('serviceMessage') ? 'service' : 'divider';
      }),
    );
}
