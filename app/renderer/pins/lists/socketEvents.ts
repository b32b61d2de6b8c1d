/*
 * Connects a cached pin list to the socket events of its chat. usePinListSync registers handlers
 * for pinned, unpinned, all unpinned and updated messages, and has the list catch up when the
 * socket is back. The handlers here check the payload and pass on what belongs to the list's room.
 * How a change is then applied is up to the list.
 */
import { useEffect } from 'react';
import { asRecord } from '../../connection/session';
import {
  createGlobalHandlerStoreModule,
  type GlobalHandlerStore,
  useGlobalSocketHandler,
} from '../../connection/socket';
import { channel, SOCKET_IS_BACK } from '../../core/bus';
import { MESSAGE_UPDATE_SOURCE_TYPE, UpdateMessageErrorGlobalHandlerStore } from '../../records/messages';
import type { CachedPinList } from './CachedPinList';

export const MESSAGE_PIN_SOCKET = {
  PIN: 'pinMessages',
  UNPIN: 'unpinMessage',
  UNPIN_ALL_MESSAGES: 'unpinAllMessages',
  PINNED: 'messagesPinned',
  UNPINNED: 'messagesUnpinned',
  UNPINNED_ALL: 'unpinnedAllMessages',
} as const;

export const PinnedMessageGlobalHandlerStore = createGlobalHandlerStoreModule('PinnedMessageGlobalHandlerStore');

export const UnpinnedMessageGlobalHandlerStore = createGlobalHandlerStoreModule('UnpinnedMessageGlobalHandlerStore');

export const UnpinnedAllMessagesGlobalHandlerStore = createGlobalHandlerStoreModule(
  'UnpinnedAllMessagesGlobalHandlerStore',
);

type PinList = CachedPinList<{ _id: string; created: number }>;
type Fields = Record<string, unknown>;

/** The second: a quoted message has been deleted, and those that quote it say so now. */
const CONTENT_CHANGES: unknown[] = Object.values(MESSAGE_UPDATE_SOURCE_TYPE);

/** The registration keeps its first handler: the component must live for one list only. */
export function useListEvent(
  list: PinList,
  store: GlobalHandlerStore,
  event: string,
  handle: (fields: Fields) => void,
) {
  // Two lists of one room can listen to the same event, so the id joins prefix, event and room:
  // the drawer's begins with messages_pinned_drawer-messagesPinned- for new pins.
  const id = `${list.handlerPrefix}${event}-${list.roomId}`;
  const { remove } = useGlobalSocketHandler({ store, event, id, handler: (payload) => handle(asRecord(payload)) });
  useEffect(() => remove, [remove]);
}

function withIdsOf(list: PinList, handle: (ids: string[]) => void) {
  return ({ chatId, ids }: Fields) => {
    // The payload's fields are of unknown type. Another chat's event, or ids that are no array,
    // count as naming nothing, and of ['a', '', 7] just 'a' is left. The list is not called when
    // none remain.
    const named = chatId === list.roomId && Array.isArray(ids) ? ids.filter((id) => id && typeof id === 'string') : [];
    if (named.length > 0) handle(named);
  };
}

function usePinnedMessageSocketEvents(list: PinList): void {
  const handle = withIdsOf(list, (ids) => list.handlePinned(ids));
  useListEvent(list, PinnedMessageGlobalHandlerStore, MESSAGE_PIN_SOCKET.PINNED, handle);
}

function useUnpinnedMessageSocketEvents(list: PinList): void {
  const handle = withIdsOf(list, (ids) => list.handleUnpinned(ids));
  useListEvent(list, UnpinnedMessageGlobalHandlerStore, MESSAGE_PIN_SOCKET.UNPINNED, handle);
}

function useUnpinnedAllMessagesSocketEvents(list: PinList): void {
  useListEvent(list, UnpinnedAllMessagesGlobalHandlerStore, MESSAGE_PIN_SOCKET.UNPINNED_ALL, ({ chatId }) => {
    if (chatId === list.roomId) list.handleUnpinnedAll();
  });
}

function useUpdateMessageSocketEvents(list: PinList): void {
  useListEvent(list, UpdateMessageErrorGlobalHandlerStore, 'updatemessages', ({ source, messageList }) => {
    // Updates from other sources are ignored here.
    if (!CONTENT_CHANGES.includes(source) || !Array.isArray(messageList)) return;
    // Messages of other rooms are left out, and the optional access lets an empty entry drop out
    // instead of throwing.
    const edited = messageList.filter((message) => message?.roomID === list.roomId);
    if (edited.length > 0) list.handleEdited(edited);
  });
}

/** Keeps the list current for as long as the component lives. */
export function usePinListSync(list: PinList): void {
  usePinnedMessageSocketEvents(list);
  useUnpinnedMessageSocketEvents(list);
  useUnpinnedAllMessagesSocketEvents(list);
  useUpdateMessageSocketEvents(list);

  useEffect(() => {
    // One function for both calls: off has to get the same reference as on, or the listener would
    // outlive the component.
    const catchUp = () => list.catchUp();
    channel('socket-channel').on(SOCKET_IS_BACK, catchUp);
    return () => void channel('socket-channel').off(SOCKET_IS_BACK, catchUp);
  }, [list]);
}
