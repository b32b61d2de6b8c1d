import { z } from 'zod';
import { readableChat } from '../chats/Chat';
import { type Area, found, Id, ok, pageSize, signedIn, WholeNumber } from '../core';
import { MESSAGE_TYPE } from '../messages/content';
import { findMessage } from '../messages/Message';
import { messageRecord } from '../messages/messageRecord';
import { saysKeyword } from '../messages/plainTexts';
import { VISIBLE } from '../messages/visibility';

const SearchSchema = z.object({
  roomID: Id,
  keyword: z.string().trim().toLowerCase().default(''),
  senderId: Id.optional(),
  minDate: WholeNumber.default(0),
  maxDate: WholeNumber.default(Number.MAX_SAFE_INTEGER),
  page: WholeNumber.default(0),
  size: pageSize(20),
});

/** The `message` of a contact or a sticker is no text that somebody wrote. */
const CANDIDATES = `
  SELECT messages.id,
    iif(content ->> 'type' IN (${MESSAGE_TYPE.contact}, ${MESSAGE_TYPE.sticker}), NULL, content ->> 'message') AS text,
    coalesce(content ->> '$.file.file.originalName', content ->> '$.nerloDocument.name', '') AS fileName
  FROM entries JOIN messages ON ${VISIBLE}
  WHERE entries.userId = ? AND entries.roomID = ? AND content ->> 'type' != ${MESSAGE_TYPE.service}
    AND authorId = coalesce(?, authorId) AND created BETWEEN ? AND ?
  ORDER BY messages.id DESC`;

/** The search inside one chat. Its pages count from 0. */
export const messageSearch = {
  routes: [
    signedIn('GET /api/v2/message/search', { query: SearchSchema }, ({ state, me, query }) => {
      const { keyword, senderId, minDate, maxDate, page, size } = query;
      const { roomID } = readableChat(state, me, query.roomID);
      const hits = state.store
        .all<{ id: string; text?: string; fileName: string }>(CANDIDATES, me._id, roomID, senderId, minDate, maxDate)
        .filter(
          ({ text, fileName }) =>
            fileName.toLowerCase().includes(keyword) || (text && saysKeyword(state, text, keyword)),
        );
      const list = hits
        .slice(page * size, (page + 1) * size)
        .map(({ id }) => messageRecord(state, found(findMessage(state, id), 'Message'), me._id));
      return ok({ list, page, size, totalCount: hits.length });
    }),
  ],
} satisfies Area;
