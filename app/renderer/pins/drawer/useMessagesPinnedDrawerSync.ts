import { useEffect, useState } from 'react';
import { queryClient } from '../../connection/query';
import { USER_UPDATED_SOCKET } from '../../connection/socket';
import { linkPreviewQueries } from '../../link-previews';
import { mediaImageQueries, mediaVideoQueries } from '../../media';
import { REACTIONS_SOCKET, ReactionsChangedGlobalHandlerStore } from '../../reactions';
import { ActiveChatStore } from '../../records/chats';
import { UserUpdatedGlobalHandlerStore } from '../../records/users';
import { pinnedMessageQueries } from '../lists/pinnedMessageQueries';
import { useListEvent, usePinListSync } from '../lists/socketEvents';
import { FullPinList } from './FullPinList';

const KEPT_FOR_ONE_CHAT: unknown[] = [
  pinnedMessageQueries,
  linkPreviewQueries,
  mediaImageQueries,
  mediaVideoQueries,
].map(({ baseKey }) => baseKey);

/** Spares what the next chat already shows or has asked for. */
function dropUnusedQueries(): void {
  queryClient.removeQueries({
    predicate: (query) =>
      KEPT_FOR_ONE_CHAT.includes(query.queryKey[0]) &&
      query.getObserversCount() === 0 &&
      query.state.fetchStatus === 'idle',
  });
}

function useReactionsChangedSocketEvents(list: FullPinList): void {
  useListEvent(list, ReactionsChangedGlobalHandlerStore, REACTIONS_SOCKET.REACTIONS_CHANGED, ({ roomId, messages }) => {
    if (roomId === list.roomId && Array.isArray(messages)) list.handleReactions(messages);
  });
}

/** For a component that is keyed by the room, and lives as long as the chat is open. */
export function useMessagesPinnedDrawerSync(roomId: string): FullPinList {
  const [list] = useState(() => new FullPinList(roomId));
  usePinListSync(list);
  useReactionsChangedSocketEvents(list);
  useListEvent(list, UserUpdatedGlobalHandlerStore, USER_UPDATED_SOCKET, (change) => list.handleUserChange(change));

  useEffect(
    () => () => {
      ActiveChatStore.getState().reset();
      // Once this commit is through: by then the old chat's readers have gone, and the new one's have come.
      queueMicrotask(dropUnusedQueries);
    },
    [],
  );
  return list;
}
