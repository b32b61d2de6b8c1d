/*
 * Prepares what the drawer shows and does: rows from the cached pages, the loading flags and the
 * handlers. The query is enabled while the drawer is open, and each opening also has the list
 * compared with the server. Further pages come through list.loadMore instead of the query's own
 * paging, so that they take turns with live changes. They arrive in the cache under the same key,
 * and so reach the rows through data.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useRef, useState } from 'react';
import _ from 'underscore';
import { useEvent } from '../../components/islands';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { getCurrentUser } from '../../core/helpers';
import { goToMessageInChat } from '../../message-actions';
import type { MessageContextValue } from '../../messages';
import { type ToggleReaction, useToggleMessageReaction } from '../../reactions';
import { ActiveChatStore } from '../../records/chats';
import {
  MESSAGE_AVATAR_TYPE,
  MESSAGE_DIRECTION_TYPE,
  MESSAGE_ROUNDING_TYPE,
  normalizeMessageList,
  setSearchDialogMessageInitialized,
} from '../../records/messages';
import { useMessageUnpinAll } from '../confirmations/MessageUnpinAllModal';
import { entriesOf, totalOf } from '../lists/CachedPinList';
import { pinnedMessageQueries } from '../lists/pinnedMessageQueries';
import { closeDrawer, type FullPinList } from './FullPinList';

function onGoToMessage(messageId: string): void {
  closeDrawer();
  goToMessageInChat(messageId);
}

const openUserProfile = (userId: string) => void eventBus.trigger(APP_EVENTS.APP_USER_PROFILE_MODAL, userId);

/** The same context for all rows in the same place of a run, so that a change of the list redraws none that stays. */
function contextOfRow(toggleMessageReaction: ToggleReaction) {
  const build = (isFirstOfRun: boolean, isLastOfRun: boolean): MessageContextValue => ({
    messageRoundingType: isLastOfRun ? MESSAGE_ROUNDING_TYPE.ONE_CORNER : MESSAGE_ROUNDING_TYPE.TWO_CORNERS,
    direction: MESSAGE_DIRECTION_TYPE.INCOMING,
    avatarType: MESSAGE_AVATAR_TYPE.USER,
    isAvatarVisible: isFirstOfRun,
    isWrapperHasSpacing: !isFirstOfRun,
    activeUserId: getCurrentUser()._id ?? undefined,
    isGoToMessageVisible: true,
    onGoToMessage,
    toggleMessageReaction,
    openUserProfile,
    onHashTagClick: setSearchDialogMessageInitialized,
  });
  // Without the second function memoize would go by the first argument alone, and (true, false)
  // would get the context built for (true, true). With it there are at most four contexts.
  return _.memoize(build, (isFirstOfRun: boolean, isLastOfRun: boolean) => `${isFirstOfRun} ${isLastOfRun}`);
}

export function usePinnedMessagesDrawer(list: FullPinList) {
  const isPinnedMessagesDrawerOpen = ActiveChatStore.use.isPinnedMessagesDrawerOpen();
  const query = pinnedMessageQueries.getFullPinnedMessages(list.roomId);
  const { data, isLoading } = useInfiniteQuery({ ...query, enabled: isPinnedMessagesDrawerOpen });
  useEffect(() => {
    if (isPinnedMessagesDrawerOpen) void list.compareWithServer();
  }, [isPinnedMessagesDrawerOpen, list]);
  const toggleReaction = useEvent(useToggleMessageReaction());
  const [isFetchingNextPage, setFetchingNextPage] = useState(false);

  const getContext = useMemo(() => contextOfRow(toggleReaction), [toggleReaction]);
  // The cache runs from newest to oldest and the rows the other way: pins 3, 2, 1 become 1, 2, 3.
  // Reversing in place is harmless to the cache, since entriesOf builds a new array.
  const dataSource = useMemo(() => normalizeMessageList(entriesOf(data).reverse(), getContext), [data, getContext]);

  const handleLoadMoreTop = useEvent(() => {
    if (isFetchingNextPage || !list.hasMore) return;
    setFetchingNextPage(true);
    // The flag also falls after a failed read: inTurn logs the error, and its promise resolves all
    // the same.
    void list.loadMore().then(() => setFetchingNextPage(false));
  });

  return {
    isPinnedMessagesDrawerOpen,
    dataSource,
    totalCount: totalOf(data),
    scrollContainerRef: useRef<HTMLDivElement>(null),
    isLoading,
    isFetchingNextPage,
    handleLoadMoreTop,
    handleUnpinAllMessaged: useMessageUnpinAll(list.roomId, closeDrawer),
  };
}
