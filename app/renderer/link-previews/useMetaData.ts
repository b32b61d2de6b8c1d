import { useEffect, useState } from 'react';
import { queryClient } from '../connection/query';
import { addressesWithPreview } from '../core/helpers';
import { linkPreviewQueries } from './linkPreviewQueries';
import type { LinkPreview } from './transformLinkPreviewDto';

const queryOf = (previewUrl: string) => linkPreviewQueries.getLinkPreview({ previewUrl });

/** One after another, until one has a preview or nobody waits for it any more. */
async function loopLinks(links: readonly string[], signal: AbortSignal): Promise<LinkPreview | null> {
  for (const link of links) {
    const preview = await queryClient.fetchQuery(queryOf(link)).catch(() => null);
    if (preview || signal.aborted) return preview;
  }
  return null;
}

/** A row that scrolls back into sight has its card, and so its height, at once. */
function knownPreview(links: readonly string[]): LinkPreview | null {
  return links.map((link) => queryClient.getQueryData(queryOf(link).queryKey)).find((known) => known !== null) ?? null;
}

export function useMetaData(metadataUrls: readonly string[]): LinkPreview | null {
  const links = addressesWithPreview(metadataUrls);
  const joined = links.join('|');
  const [preview, setPreview] = useState(() => knownPreview(links));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the joined text stands for the links
  useEffect(() => {
    const wait = new AbortController();
    void loopLinks(links, wait.signal).then((found) => wait.signal.aborted || setPreview(found));
    return () => wait.abort();
  }, [joined]);

  return preview;
}
