/*
 * Adjusts cached photo or video records when the socket reports new or deleted messages, so that
 * positions and totals stay right without loading everything again. Numbers that can be worked out
 * are written straight into the cache. Links to neighbours cannot always be, so the records
 * concerned are marked as doubtful and get loaded again.
 */
import { useEffect } from 'react';
import { queryClient } from '../../connection/query';
import { useGlobalSocketHandler } from '../../connection/socket';
import { MESSAGE_SOCKET } from '../../core/bus';
import {
  type Deletion,
  MessageDeletedGlobalHandlerStore,
  MessageNewGlobalHandlerStore,
  safeParseMessage,
} from '../../records/messages';
import type { MediaCache, MediaRecord } from './mediaQueries';
import type { ViewerKind } from './viewerKinds';

interface FollowedChat {
  kind: ViewerKind;
  roomId: string;
  cache: MediaCache;
}

/** One chat's records, and how to change them. */
function openCache({ queryRoomKey, getQueryKey, getQueryCache }: MediaCache) {
  // Read before any replacement, while the queries still show which of them were invalidated.
  const cached = queryClient.getQueryCache().findAll({ queryKey: queryRoomKey });
  return {
    records: getQueryCache(),
    replace: (record: MediaRecord) => queryClient.setQueryData(getQueryKey(record.message._id), record),
    remove: (messageId: string) => queryClient.removeQueries({ queryKey: getQueryKey(messageId) }),
    // Invalidating reloads a record that is on screen at once, and another one when it is next
    // used.
    doubt: (messageId: string) => void queryClient.invalidateQueries({ queryKey: getQueryKey(messageId) }),
    doubtAll: () => void queryClient.invalidateQueries({ queryKey: queryRoomKey }),
    /** Replacing a record also makes it fresh, so these must be doubted again afterwards. */
    doubtedIds: cached.flatMap(({ queryKey, state }) => (state.isInvalidated ? [String(queryKey[2])] : [])),
  };
}

function handleNewMessage({ kind, roomId, cache }: FollowedChat, message?: { roomID?: string }): void {
  if (message?.roomID !== roomId) return;
  const { records, replace, doubt, doubtedIds } = openCache(cache);
  if (records.length === 0 || safeParseMessage(message).localType !== kind.localType) return;
  // A new message joins at the end, so totals grow while positions stay.
  for (const record of records) replace({ ...record, totalCount: record.totalCount + 1 });
  // `records` still holds the old numbers, so this finds the former last one. Going from 3 of 3 to
  // 3 of 4, it has no `nextId` yet and must be loaded again.
  const last = records.find(({ position, totalCount }) => position === totalCount);
  for (const id of [...doubtedIds, ...(last ? [last.message._id] : [])]) doubt(id);
}

function handleDeletedMessages({ kind, roomId, cache }: FollowedChat, deletions: Deletion[]): void {
  // Anything but an array counts as no deletions, and those of other chats or other kinds of file
  // are dropped.
  const ids = (Array.isArray(deletions) ? deletions : [])
    .filter((deletion) => deletion?.roomID === roomId && String(deletion.mimeType).startsWith(kind.attachmentType))
    .map(({ messageID }) => messageID);
  const { currentMessageId, closeModal } = kind.store.getState();
  if (ids.length === 0) return;
  // Closes the viewer before the record it shows is taken out of the cache.
  if (currentMessageId && ids.includes(currentMessageId)) closeModal();

  const { records, replace, remove, doubt, doubtAll, doubtedIds } = openCache(cache);
  const deleted = records.filter(({ message }) => ids.includes(message._id));
  for (const record of records) {
    // Each record moves down by the number of deleted ones before it: with 1 and 2 deleted out of
    // 4, position 3 becomes 1 and the total becomes 2.
    const position = record.position - deleted.filter((gone) => gone.position < record.position).length;
    if (deleted.includes(record)) remove(record.message._id);
    else replace({ ...record, position, totalCount: record.totalCount - deleted.length });
  }
  // A deleted message that was not cached has an unknown position, so the sums above may be wrong
  // and the whole chat is doubted. Otherwise just the neighbours of the deleted records are, as
  // they still link to them.
  if (deleted.length < ids.length) doubtAll();
  else
    for (const id of [...doubtedIds, ...deleted.flatMap(({ prevId, nextId }) => [prevId, nextId])]) if (id) doubt(id);
}

/** Keeps a chat's cached records right while messages come and go, also while the viewer is closed. */
export function useFollowedRecords(kind: ViewerKind, roomId: string): void {
  const cache = kind.useCache(roomId);
  // Kind, handler and room are all in the id, so following photos and videos of one chat gives
  // separate registrations.
  const idOf = (handler: string) => `${kind.baseKey}-modal-${handler}-${roomId}`;
  const arrivals = useGlobalSocketHandler({
    store: MessageNewGlobalHandlerStore,
    event: MESSAGE_SOCKET.NEW_MESSAGE,
    id: idOf('handleNewMessage'),
    handler: (message?: { roomID?: string }) => handleNewMessage({ kind, roomId, cache }, message),
  });
  const deletions = useGlobalSocketHandler({
    store: MessageDeletedGlobalHandlerStore,
    event: MESSAGE_SOCKET.DELETED,
    id: idOf('handleDeletedMessages'),
    handler: (deleted: Deletion[]) => handleDeletedMessages({ kind, roomId, cache }, deleted),
  });

  // Removes both handlers on unmount, or when either `remove` function is replaced.
  useEffect(
    () => () => {
      arrivals.remove();
      deletions.remove();
    },
    [arrivals.remove, deletions.remove],
  );
}
