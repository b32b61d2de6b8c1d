import { queryOptions } from '@tanstack/react-query';
import { queryClient } from '../connection/query';
import { type LinkPreviewDto, linkApi } from './linkApi';
import { transformLinkPreviewDto } from './transformLinkPreviewDto';

const baseKey = 'link-preview';

/** Until another chat opens. */
const LASTING = { staleTime: Number.POSITIVE_INFINITY, gcTime: Number.POSITIVE_INFINITY };

/** The history and the component lists read an answer by rules of their own, and share the request. Null when it failed. */
export function askAbout(previewUrl: string): Promise<LinkPreviewDto | null> {
  const ask = async (signal: AbortSignal) => (await linkApi.getPreviewQuery({ params: { previewUrl }, signal })).data;
  return queryClient
    .fetchQuery({
      queryKey: [baseKey, previewUrl, 'answer'],
      queryFn: ({ signal }) => ask(signal).catch(() => null),
      ...LASTING,
    })
    .catch(() => null);
}

export const linkPreviewQueries = {
  baseKey,
  getLinkPreview: ({ previewUrl }: { previewUrl: string }) =>
    queryOptions({
      queryKey: [baseKey, previewUrl],
      queryFn: () => transformLinkPreviewDto(askAbout(previewUrl), previewUrl),
      ...LASTING,
    }),
};
