/*
 * Merges the viewer's store with the query for the current message's record into one object for
 * drawing. The message that was opened comes from the store at once; after changeMessage the
 * message comes from the record, whose prevId and nextId also drive the paging.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { channel, SOCKET_IS_BACK } from '../../core/bus';
import { CHAT_TYPES } from '../../core/consts';
import { useActiveChatContext } from '../../records/chats';
import { fileAddress } from '../../records/messages';
import { USER_STATUS } from '../../records/users';
import type { ViewerKind } from './viewerKinds';

export type Viewer = ReturnType<typeof useViewer>;

/** What an open viewer shows, and what it may offer in this chat. */
export function useViewer({ store, recordOptions }: ViewerKind) {
  const { chat } = useActiveChatContext();
  const { currentMessageId, isMessageOrigin, originMessage, loadingState, changeMessage, ...actions } = store();
  const query = useQuery({ ...recordOptions(chat.roomID ?? '', currentMessageId ?? ''), enabled: actions.isOpen });
  const record = query.data;
  // Even an opened message without a record yet gives a picture; the arrows wait for the record.
  const message = (isMessageOrigin ? originMessage : record?.message) ?? undefined;
  const storedName = message?.file.file.name;
  // With a message at hand a failed query is no error: the picture still shows, just without
  // arrows.
  const hasError = loadingState.hasError || (message ? !storedName : query.isError);
  useEffect(() => {
    // Listens only after a failed load; loadAgain clears hasError, which brings src back and ends
    // the listening.
    if (!loadingState.hasError) return undefined;
    channel('socket-channel').on(SOCKET_IS_BACK, actions.loadAgain);
    return () => void channel('socket-channel').off(SOCKET_IS_BACK, actions.loadAgain);
  }, [loadingState.hasError, actions.loadAgain]);
  const goTo = (messageId?: string | null) => messageId && changeMessage(messageId);
  // Outside a room this is undefined, so isSafeChat and isReadOnly both come out false.
  const room = chat.chatType === CHAT_TYPES.ROOM ? chat.room : undefined;

  return {
    ...actions,
    message,
    record,
    src: storedName && !hasError ? fileAddress(storedName) : undefined,
    hasError,
    isLoaderVisible: !hasError && !loadingState.isLoaded,
    isPrevButtonVisible: Boolean(record?.prevId),
    isNextButtonVisible: Boolean(record?.nextId) && record?.nextId !== record?.message._id,
    handlePrevPage: () => goTo(record?.prevId),
    handleNextPage: () => goTo(record?.nextId),
    isSafeChat: Boolean(room?.safeChat),
    isReadOnly: Boolean(room?.readOnly) && !((room?.userStatus ?? 0) & USER_STATUS.ADMIN),
  };
}
