import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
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
  const target = MessagePinStore.use.targetMessage();
  const isUpdateDisabled = MessagePinStore.use.isUpdateDisabled();
  const pinnedMessage = MessagePinStore.use.pinnedMessage();
  const isOwnStore = MessagePinStore.use.chatId() === roomId;
  const lastAsked = useRef<{ target: unknown; count: number }>(null);
  // The target for which asking brought nothing: a list that has lost a broken entry never gets full.
  const [deadEnd, setDeadEnd] = useState<PinTarget | null>();
  usePinListSync(list);

  useEffect(() => {
    MessagePinStore.getState().init(roomId);
    return () => {
      if (MessagePinStore.getState().chatId === roomId) MessagePinStore.getState().reset();
    };
  }, [roomId]);

  useEffect(() => {
    if (!data || !isOwnStore || isUpdateDisabled) return;
    const { pinnedMessage: shown, setPinnedMessage, resetMessageDisplay } = MessagePinStore.getState();
    // From the cache itself: a render hears of a new target before it hears of the list that goes with it.
    const { entries } = list;
    const hasMore = list.hasMore && target !== deadEnd;
    const { entry, needsMore } = chooseEntry({ entries, hasMore, target, shownId: shown?._id });
    if (entry) setPinnedMessage(entry);
    else resetMessageDisplay();

    const wasAsked = lastAsked.current?.target === target && lastAsked.current.count === entries.length;
    if (!needsMore || wasAsked) return;
    lastAsked.current = { target, count: entries.length };
    void list.loadMore().then(() => list.entries.length === entries.length && setDeadEnd(target));
  }, [list, data, target, deadEnd, isOwnStore, isUpdateDisabled]);

  const { t } = pinnedMessageTexts();
  return { t, pinnedMessage: isOwnStore ? pinnedMessage : null, isSingleMessage: totalOf(data) <= 1 };
}
