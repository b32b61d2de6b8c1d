/*
 * Builds the query options for pinned messages: a short and a full form, each as a paged list and
 * as a single page, and one message by its id. Every key begins with baseKey, by which the cached
 * results can be found and dropped together. Each read hands the query's signal to the request, so
 * that cancelling the query can abort it.
 */
import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { getNextPageParamDefault } from '../../connection/query';
import {
  messageApi,
  PINNED_MESSAGE_PAGE_SIZE,
  SHORT_PINNED_MESSAGE_PAGE_SIZE,
  transformFullPinnedMessagesDto,
  transformShortPinnedMessageDto,
  transformSinglePinnedMessageDto,
} from '../../records/messages';

const baseKey = 'pinned-message-queries';

/**
 * Stale at once and dropped when nobody uses it any more, so a later read asks the server again.
 */
const FLEETING = { staleTime: 0, gcTime: 0 };

/** A pin shifts every entry by one place: sharing by place would copy them all, and redraw every row. */
const PAGED = { initialPageParam: 1, getNextPageParam: getNextPageParamDefault, structuralSharing: false };

const readShort = (roomId: string, page: number, size: number, signal: AbortSignal) =>
  transformShortPinnedMessageDto(messageApi.pinnedMessageShortQuery(roomId, { params: { page, size }, signal }));

const readFull = (roomId: string, page: number, size: number, signal: AbortSignal) =>
  transformFullPinnedMessagesDto(messageApi.pinnedMessagesQuery(roomId, { params: { page, size }, signal }));

export const pinnedMessageQueries = {
  baseKey,

  getPinnedMessages: (roomId: string, size = SHORT_PINNED_MESSAGE_PAGE_SIZE) =>
    infiniteQueryOptions({
      queryKey: [baseKey, 'short', roomId],
      queryFn: ({ pageParam, signal }) => readShort(roomId, pageParam, size, signal),
      ...PAGED,
      ...FLEETING,
    }),

  // Age never makes this list stale, and it stays in memory without a reader. It therefore relies
  // on the live changes written into it, on invalidation when those do not suffice, and on being
  // removed explicitly once its chat is left.
  getFullPinnedMessages: (roomId: string, size = PINNED_MESSAGE_PAGE_SIZE) =>
    infiniteQueryOptions({
      queryKey: [baseKey, roomId],
      queryFn: ({ pageParam, signal }) => readFull(roomId, pageParam, size, signal),
      ...PAGED,
      staleTime: Number.POSITIVE_INFINITY,
      gcTime: Number.POSITIVE_INFINITY,
    }),

  getPinnedMessagesSinglePage: (roomId: string, page = 1, size = SHORT_PINNED_MESSAGE_PAGE_SIZE) =>
    queryOptions({
      queryKey: [baseKey, 'short', 'single', roomId],
      queryFn: ({ signal }) => readShort(roomId, page, size, signal),
      ...FLEETING,
    }),

  getFullPinnedMessagesSinglePage: (roomId: string, page: number) =>
    queryOptions({
      // With the page: two may be on their way at once, and the later reader would get the earlier one's.
      queryKey: [baseKey, 'single', roomId, page],
      queryFn: ({ signal }) => readFull(roomId, page, PINNED_MESSAGE_PAGE_SIZE, signal),
      ...FLEETING,
    }),

  getSinglePinnedMessage: (messageId: string) =>
    queryOptions({
      queryKey: [baseKey, messageId],
      queryFn: ({ signal }) =>
        transformSinglePinnedMessageDto(messageApi.singlePinnedMessageQuery(messageId, { signal })),
      ...FLEETING,
    }),
};
