/*
 * Gathers the read requests for messages: search, details, pages around a message, single messages
 * and pins. Each method pairs a path with the schema its answer must meet and hands both to one
 * shared helper, which makes the GET call and applies the contract. Callers pass query parameters
 * and an abort signal through the optional request.
 */
import type { AxiosRequestConfig } from 'axios';
import type * as z from 'zod/mini';
import { privateV2ApiClient, responseContract } from '../../connection/http';
import { safePath } from '../../connection/rest';
import { MESSAGE_RENDER_DIRECTION } from '../../core/consts';
import {
  MessagePinnedShortDtoSchema,
  MessagePinnedShortListDtoSchema,
  PinnedMessagesListDtoSchema,
} from './pins/schemas';
import { FoundMessagesDtoSchema } from './search/schemas';
import { MessageDetailsReactionsListDtoSchema, MessageDetailsSeenByListDtoSchema } from './wire/detailsSchemas';
import { MessageDtoSchema, MessagesDtoSchema } from './wire/schemas';

type Request = Pick<AxiosRequestConfig, 'params' | 'signal'>;

/**
 * The contract is chained onto the request, so the caller's promise settles only after the answer
 * has been through the schema's check.
 */
function read<Schema extends z.core.$ZodType>(path: string, schema: Schema, request?: Request) {
  return privateV2ApiClient.get(path, request).then(responseContract(schema));
}

/** Only asks and validates: caching, paging and what survives a bad record belong to the callers. */
export const messageApi = {
  searchQuery: (request?: Request) => read('message/search', FoundMessagesDtoSchema, request),

  reactionsQuery: (messageId: string, request?: Request) =>
    read(safePath`message/${messageId}/reaction`, MessageDetailsReactionsListDtoSchema, request),

  seenByQuery: (messageId: string, request?: Request) =>
    read(safePath`message/${messageId}/seenby`, MessageDetailsSeenByListDtoSchema, request),

  // The request comes before the direction, so a caller that wants another direction must fill the
  // request's place, if only with undefined. The page size is not set here; it travels in the
  // request's params.
  getMessagesQuery: (
    roomId: string,
    messageId: string,
    request?: Request,
    direction: string = MESSAGE_RENDER_DIRECTION.AROUND,
  ) => read(safePath`/message/list/${roomId}/${messageId}/${direction}`, MessagesDtoSchema, request),

  singleMessageQuery: (messageId: string, request?: Request) =>
    read(safePath`message/${messageId}`, MessageDtoSchema, request),

  pinnedMessagesQuery: (roomId: string, request?: Request) =>
    read(safePath`message/list/pinned/${roomId}`, PinnedMessagesListDtoSchema, request),

  pinnedMessageShortQuery: (roomId: string, request?: Request) =>
    read(safePath`message/list/pinned/${roomId}/short`, MessagePinnedShortListDtoSchema, request),

  // Asks at the same path as singleMessageQuery; the "for=pin" parameter goes with the short
  // pinned schema instead of the full one.
  singlePinnedMessageQuery: (messageId: string, request?: Request) =>
    read(safePath`message/${messageId}?for=pin`, MessagePinnedShortDtoSchema, request),
};
