/*
 * Loads the record of a single photo or video, which holds the message, its position and its
 * neighbours, and keeps it in the query cache under kind, room and message id. The server names
 * the neighbours differently for photos and videos, so each loader renames them to one common
 * shape. The cache helpers build the same keys, which lets other code read or change all records
 * of a room.
 */
import { queryOptions } from '@tanstack/react-query';
import { useMemo } from 'react';
import * as z from 'zod/mini';
import { privateV2ApiClient, responseContract } from '../../connection/http';
import { CHANGES_ON_SERVER, queryClient } from '../../connection/query';
import { safePath } from '../../connection/rest';
import { FileMessageDtoSchema } from '../../records/messages';
import type { FileMessage } from './viewerStores';

/**
 * Null marks the end of the row. The field itself must be present, or the answer fails validation.
 */
const neighbour = z.nullable(z.string());
const PlaceSchema = z.object({ message: FileMessageDtoSchema, position: z.number(), totalCount: z.number() });
const MediaImageDtoSchema = z.extend(PlaceSchema, { prevImageMessageId: neighbour, nextImageMessageId: neighbour });
const MediaVideoDtoSchema = z.extend(PlaceSchema, { prevVideoMessageId: neighbour, nextVideoMessageId: neighbour });

/** A photo among the chat's photos, or a video among its videos. Positions count from 1 at the oldest. */
export interface MediaRecord {
  message: FileMessage;
  /**
   * The older neighbour, null at position 1.
   */
  prevId: string | null;
  nextId: string | null;
  position: number;
  totalCount: number;
}

const mediaApi = {
  getMediaImage: (messageId: string, signal: AbortSignal) =>
    privateV2ApiClient
      .get(safePath`/user/media/image/${messageId}`, { signal })
      .then(responseContract(MediaImageDtoSchema)),
  getMediaVideo: (messageId: string, signal: AbortSignal) =>
    privateV2ApiClient
      .get(safePath`/user/media/video/${messageId}`, { signal })
      .then(responseContract(MediaVideoDtoSchema)),
};

/** Records never go stale by themselves: the server's events keep them right. */
function recordOptions(baseKey: string, read: (messageId: string, signal: AbortSignal) => Promise<MediaRecord>) {
  // The key goes from general to particular, so its first two parts match every record of one kind
  // in a room.
  return (roomId: string, messageId: string) =>
    queryOptions({
      queryKey: [baseKey, roomId, messageId],
      // The query's signal goes down to the request, so a cancelled query can abort it.
      queryFn: ({ signal }) => read(messageId, signal),
      staleTime: Number.POSITIVE_INFINITY,
      gcTime: Number.POSITIVE_INFINITY,
      meta: CHANGES_ON_SERVER,
    });
}

/** What is known of one chat's photos or videos. */
function cacheOf(baseKey: string, roomId: string) {
  // Must be built like the key in `recordOptions`, or reads and changes would miss the loaded
  // records.
  const queryRoomKey = [baseKey, roomId];
  return {
    queryRoomKey,
    getQueryKey: (messageId: string) => [...queryRoomKey, messageId],
    /** By position. */
    getQueryCache: () =>
      queryClient
        .getQueriesData<MediaRecord>({ queryKey: queryRoomKey })
        .flatMap(([, record]) => record ?? [])
        .sort((one, other) => one.position - other.position),
  };
}

export type MediaCache = ReturnType<typeof cacheOf>;

/**
 * Different first parts keep a room's photos and videos from being counted together.
 */
const IMAGE_KEY = 'media-image';
const VIDEO_KEY = 'media-video';

export const mediaImageQueries = {
  baseKey: IMAGE_KEY,
  getMediaImage: recordOptions(IMAGE_KEY, async (messageId, signal) => {
    // What is left after taking out the neighbours is the message, the position and the total,
    // which need no renaming.
    const { prevImageMessageId, nextImageMessageId, ...place } = (await mediaApi.getMediaImage(messageId, signal)).data;
    return { ...place, prevId: prevImageMessageId, nextId: nextImageMessageId };
  }),
};

export const mediaVideoQueries = {
  baseKey: VIDEO_KEY,
  getMediaVideo: recordOptions(VIDEO_KEY, async (messageId, signal) => {
    const { prevVideoMessageId, nextVideoMessageId, ...place } = (await mediaApi.getMediaVideo(messageId, signal)).data;
    return { ...place, prevId: prevVideoMessageId, nextId: nextVideoMessageId };
  }),
};

/**
 * The same object is returned until the room changes, so it can be used as a hook dependency.
 */
export const useMediaImageCache = (roomId: string) => useMemo(() => cacheOf(IMAGE_KEY, roomId), [roomId]);

export const useMediaVideoCache = (roomId: string) => useMemo(() => cacheOf(VIDEO_KEY, roomId), [roomId]);
