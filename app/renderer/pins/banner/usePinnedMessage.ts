import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useEvent } from '../../components/islands';
import { pinnedMessageTexts } from '../../records/messages';
import { totalOf } from '../lists/CachedPinList';
import { pinnedMessageQueries } from '../lists/pinnedMessageQueries';
import { usePinListSync } from '../lists/socketEvents';
import { chooseEntry } from './chooseEntry';
import { MessagePinStore, type PinTarget } from './MessagePinStore';
import { ShortPinList } from './ShortPinList';

/** For a component that is keyed by the room. */
export function usePinnedMessage(roomId: string) {
  const [list] = useState(() => new ShortPinList(roomId));
  const { data } = useInfiniteQuery(pinnedMessageQueries.getPinnedMessages(roomId));
  const pinnedMessage = MessagePinStore.use.pinnedMessage();
  const isOwnStore = MessagePinStore.use.chatId() === roomId;
  const lastAsked = useRef<{ target: unknown; count: number }>(null);
  // The target for which asking brought nothing: a list that has lost a broken entry never gets full.
  const deadEnd = useRef<PinTarget>(null);
  usePinListSync(list);

  useEffect(() => {
    MessagePinStore.getState().init(roomId);
    return () => {
      if (MessagePinStore.getState().chatId === roomId) MessagePinStore.getState().reset();
    };
  }, [roomId]);

  const follow = useEvent(() => {
    const store = MessagePinStore.getState();
    const { targetMessage: target, pinnedMessage: shown } = store;
    if (!data || store.chatId !== roomId || store.isUpdateDisabled) return;
    // From the cache itself: a new target comes before the news of the list that goes with it.
    const { entries } = list;
    const hasMore = list.hasMore && target !== deadEnd.current;
    const { entry, needsMore } = chooseEntry({ entries, hasMore, target, shownId: shown?._id });
    if (entry) store.setPinnedMessage(entry);
    else store.resetMessageDisplay();

    const wasAsked = lastAsked.current?.target === target && lastAsked.current.count === entries.length;
    if (!needsMore || wasAsked) return;
    lastAsked.current = { target, count: entries.length };
    void list.loadMore().then(() => {
      if (list.entries.length !== entries.length) return;
      deadEnd.current = target;
      follow();
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: at a new list, and once the store is this chat's
  useEffect(follow, [data, isOwnStore]);
  // Not through a render: a change of the list brings several of these, and only what they lead to is worth drawing.
  useEffect(() => MessagePinStore.subscribe(({ targetMessage }) => targetMessage, follow), [follow]);
  useEffect(() => MessagePinStore.subscribe(({ isUpdateDisabled }) => isUpdateDisabled, follow), [follow]);

  const { t } = pinnedMessageTexts();
  return { t, pinnedMessage: isOwnStore ? pinnedMessage : null, isSingleMessage: totalOf(data) <= 1 };
}
