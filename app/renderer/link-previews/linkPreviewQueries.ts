import { queryOptions } from '@tanstack/react-query';
import { queryClient } from '../connection/query';
import { type LinkPreviewDto, linkApi } from './linkApi';
import { transformLinkPreviewDto } from './transformLinkPreviewDto';

const baseKey = 'link-preview';

/** Until another chat opens. */
const LASTING = { staleTime: Number.POSITIVE_INFINITY, gcTime: Number.POSITIVE_INFINITY };

/** The engine opens six connections to one server: pages that never answer must leave some for the messages. */
const ASKED_AT_ONCE = 3;

const waiting: (() => void)[] = [];
let askedCount = 0;

/** The link that came last goes first: it is the likeliest to be in sight. */
async function inTurn<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  if (askedCount < ASKED_AT_ONCE) askedCount++;
  else await new Promise<void>((start) => waiting.push(start));
  try {
    return await ask();
  } finally {
    const startNext = waiting.pop();
    if (startNext) startNext();
    else askedCount--;
  }
}

/** The history and the component lists read an answer by rules of their own, and share the request. Null when it failed. */
export function askAbout(previewUrl: string): Promise<LinkPreviewDto | null> {
  const ask = async (signal: AbortSignal) => (await linkApi.getPreviewQuery({ params: { previewUrl }, signal })).data;
  return queryClient
    .fetchQuery({
      queryKey: [baseKey, previewUrl, 'answer'],
      queryFn: ({ signal }) => inTurn(() => ask(signal)).catch(() => null),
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
