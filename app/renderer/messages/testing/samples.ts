/*
 * Holds sample senders, message contents and the `said` builder, from which ready records are put
 * together by merging fields.
 */
import lake from '../../../../assets/images/icon.png';
import { MESSAGE_TYPE } from '../../records/messages';
import { messageAt, withFile } from '../../records/messages/messages.fixture';

export const ben = { user: { _id: 'ben', name: 'Benjamin Cole', color: '0x2f9457' } };
export const vera = { _id: 'vera', name: 'Вера Соколова', color: '0x5b2c9e' };
/**
 * The counts fall from 3 to 1, and only the first reaction is the user's own.
 */
export const reactions = ['👍', '🔥', '🎉'].map((emoji, index) => ({
  id: emoji,
  type: 'emoji',
  emoji,
  count: 3 - index,
  myReaction: index === 0,
}));

/**
 * Shared by all callers and never reset, so every record is a minute later than the one before.
 */
let minute = 0;
/**
 * Later fields win over earlier ones and over Benjamin as the sender. `message` comes last, so one
 * inside `fields` has no effect.
 */
export const said = (message: string | undefined, ...fields: object[]) =>
  messageAt(++minute, Object.assign({}, ben, ...fields, { message }));

export async function photo() {
  const name = URL.createObjectURL(await (await fetch(lake)).blob());
  const frame = { width: 280, height: 180 };
  // One object URL serves as both the thumbnail and the full picture.
  return withFile('image/png', { thumb: { id: 'thumb', name, frame } }, { name, frame, originalName: 'Logo.png' });
}

export const PLACE = { type: MESSAGE_TYPE.LOCATION, location: { lat: 59.3251, lng: 18.0711 } };
export const STICKER = { type: MESSAGE_TYPE.STICKER };
export const REPORT = withFile('application/pdf', {}, { originalName: 'Quarterly report.pdf' });
