import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { privateV2ApiClient, responseContract } from '../../connection/http';
import { safePath } from '../../connection/rest';
import { FileMessageDtoSchema } from '../../records/messages';
import type { FileMessage } from './viewerStores';

const neighbour = z.nullable(z.string());
const PlaceSchema = z.object({ message: FileMessageDtoSchema, position: z.number(), totalCount: z.number() });
const MediaImageDtoSchema = z.extend(PlaceSchema, { prevImageMessageId: neighbour, nextImageMessageId: neighbour });
const MediaVideoDtoSchema = z.extend(PlaceSchema, { prevVideoMessageId: neighbour, nextVideoMessageId: neighbour });

/** A photo among the chat's photos, or a video among its videos. Positions count from 1 at the oldest. */
export interface MediaRecord {
  message: FileMessage;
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
function recordQueries(baseKey: string, read: (messageId: string, signal: AbortSignal) => Promise<MediaRecord>) {
  return {
    baseKey,
    getRecord: (roomId: string, messageId: string) =>
      queryOptions({
        queryKey: [baseKey, roomId, messageId],
        queryFn: ({ signal }) => read(messageId, signal),
        staleTime: Number.POSITIVE_INFINITY,
        gcTime: Number.POSITIVE_INFINITY,
      }),
  };
}

export const mediaImageQueries = recordQueries('media-image', async (messageId, signal) => {
  const { prevImageMessageId, nextImageMessageId, ...place } = (await mediaApi.getMediaImage(messageId, signal)).data;
  return { ...place, prevId: prevImageMessageId, nextId: nextImageMessageId };
});

export const mediaVideoQueries = recordQueries('media-video', async (messageId, signal) => {
  const { prevVideoMessageId, nextVideoMessageId, ...place } = (await mediaApi.getMediaVideo(messageId, signal)).data;
  return { ...place, prevId: prevVideoMessageId, nextId: nextVideoMessageId };
});
