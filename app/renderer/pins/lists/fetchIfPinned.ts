import { queryClient } from '../../connection/query';
import { type LocalMessage, messageQueries } from '../../records/messages';

/** Nothing for a message that has been unpinned again meanwhile. Who asks at the same time shares the answer. */
export async function fetchIfPinned(id: string): Promise<LocalMessage | undefined> {
  const query = { ...messageQueries.singleMessageQuery(id), staleTime: 0, gcTime: 0, retry: false };
  const message = await queryClient.fetchQuery(query);
  return message.originMessage.pinnedForAll || message.originMessage.pinnedForSelf ? message : undefined;
}
