import { MESSAGE_SENDER_TYPE, MESSAGE_TYPE } from './kinds';
import type { MessageRecord } from './wire/MessageRecord';

const KINDS: unknown[] = [MESSAGE_TYPE.TEXT, MESSAGE_TYPE.FILE, MESSAGE_TYPE.NERLODOCUMENT];
const ORIGINS: unknown[] = [MESSAGE_SENDER_TYPE.ORIGIN, MESSAGE_SENDER_TYPE.REPLY];

/** Whether its author may edit a message. What they have forwarded is not theirs to change. */
export function isEditable({ type, senderType, forwardFromUser }: MessageRecord): boolean {
  return KINDS.includes(type) && ORIGINS.includes(senderType) && !forwardFromUser;
}
