/*
 * Answers questions about the pictures, videos, files and links of a chat: where one stands, how
 * many there are, and a page of them. The routes go through mediaOf, which checks access to the
 * chat and then limits the queries to messages of one kind that the user can see. The counts,
 * positions and lists therefore agree with each other for one user, and may differ between users.
 */
import { z } from 'zod';
import { readableChat } from '../chats/Chat';
import { found, limitsOf, ok, paging, type ServerState, signedIn, type User } from '../core';
import { countVisibleMessages, findMessage, visibleMessages } from '../messages/Message';
import { IS_OF_KIND, MEDIA_KIND, type MediaKind, MediaKindField } from '../messages/mediaKinds';
import { messageRecord } from '../messages/messageRecord';
import { settingsOf } from '../system/settings';

/**
 * Compared as numbers further down, since as plain text "1.10.0" would sort before "1.9.0".
 */
const FIRST_VERSION_WITH_PAGES = '1.10.0';

const COUNTERS = {
  photoCount: MEDIA_KIND.photo,
  filesCount: MEDIA_KIND.file,
  audioCount: MEDIA_KIND.audio,
  videoCount: MEDIA_KIND.video,
  nerloDocsCount: MEDIA_KIND.document,
  linkCount: MEDIA_KIND.link,
};

/** One kind of one chat, as far as the user can see it. `rest` narrows, orders and limits. */
function mediaOf(state: ServerState, me: User, roomID: string, kind: MediaKind) {
  // Called for its refusal alone: it throws if the user may not read the chat, so it must come
  // before the queries.
  readableChat(state, me, roomID);
  // The condition is glued into the SQL text, so `rest` has to continue it with "AND" or "ORDER
  // BY". Values from a request belong in `values`, which fill the question marks.
  const ofKind = `AND ${IS_OF_KIND[kind]}`;
  return {
    list: (rest: string, ...values: (string | number)[]) =>
      visibleMessages(state, me._id, roomID, `${ofKind} ${rest}`, ...values),
    count: (rest = '', ...values: string[]) =>
      countVisibleMessages(state, me._id, roomID, `${ofKind} ${rest}`, ...values),
  };
}

/** Positions count from 1 at the oldest, and the next one is the newer one. What is gone has an empty answer. */
function placeAmong(state: ServerState, me: User, messageId: string, kind: MediaKind, word: 'Image' | 'Video') {
  // The request names no chat, so it is found through the message. An unknown id gives no room and
  // ends in the empty answer.
  const roomID = findMessage(state, messageId)?.roomID;
  const media = roomID && mediaOf(state, me, roomID, kind);
  // The message is looked up again among the user's media, because findMessage knows neither the
  // kind nor who is asking.
  const [message] = media ? media.list('AND messages.id = ?', messageId) : [];
  if (!media || !message) return {};

  // Sorting towards the message and taking one row gives the nearest neighbour. With visible
  // photos 4, 7 and 9, asking for 7 gives 4 before, 9 after, position 2 and a total of 3. At
  // either end the answer is null.
  const neighbour = (bound: string, order: string) =>
    media.list(`AND messages.id ${bound} ? ORDER BY messages.id ${order} LIMIT 1`, messageId)[0]?.id ?? null;
  return {
    message: messageRecord(state, message, me._id),
    [`prev${word}MessageId`]: neighbour('<', 'DESC'),
    [`next${word}MessageId`]: neighbour('>', 'ASC'),
    position: media.count('AND messages.id <= ?', messageId),
    totalCount: media.count(),
  };
}

export const sharedMediaRoutes = [
  signedIn('GET /api/v2/user/media/image/:messageId', ({ state, params, me }) =>
    ok(placeAmong(state, me, params.messageId, MEDIA_KIND.photo, 'Image')),
  ),

  signedIn('GET /api/v2/user/media/video/:messageId', ({ state, params, me }) =>
    ok(placeAmong(state, me, params.messageId, MEDIA_KIND.video, 'Video')),
  ),

  signedIn('GET /api/v2/user/media/counters/:roomID', ({ state, params, me }) => {
    // Access is checked and a query made for each of the six counters.
    const count = (kind: MediaKind) => mediaOf(state, me, params.roomID, kind).count();
    return ok(Object.fromEntries(Object.entries(COUNTERS).map(([name, kind]) => [name, count(kind)])));
  }),

  signedIn(
    'GET /api/v2/message/list/:roomID/media',
    { query: z.object({ mediaType: MediaKindField, ...paging(20) }) },
    ({ state, params, query, me }) => {
      // The numeric option compares 9 with 10, so 1.9.0 counts as older than 1.10.0, and an equal
      // version already has the route.
      const isKnown = settingsOf(state).version.localeCompare(FIRST_VERSION_WITH_PAGES, 'en', { numeric: true }) >= 0;
      // An older version passes undefined to found, which answers 404 as if there were no such
      // route. The chat is not looked at in that case.
      const media = found(isKnown ? mediaOf(state, me, params.roomID, query.mediaType) : undefined, 'Route');
      const page = media.list('ORDER BY messages.id DESC LIMIT ? OFFSET ?', ...limitsOf(query.page, query.size));
      // The total covers all pages, not just the one returned.
      return ok({ list: page.map((message) => messageRecord(state, message, me._id)), totalCount: media.count() });
    },
  ),
];
