/*
 * Shows who has read a message and who has reacted to it, under tabs. `useTabItems` builds the
 * tabs from the counts in the props, and the key of the active tab decides which list is mounted
 * and which reaction it is limited to. The lists fetch their own pages, and their cached data is
 * dropped on unmount.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Tabs } from '../../components/kit/frames';
import { Icon } from '../../components/kit/icons';
import { removeQueryBatch } from '../../connection/query';
import type { MessageReaction } from '../../records/messages';
import { ReactionCounter } from '../chips/ReactionCounter';
import { reactionTexts } from '../reactionTexts';
import { MessageDetailsReactions, MessageDetailsSeenBy } from './detailsLists';
import { MessageDetailsReactionsQueries, MessageDetailsSeenByQueries } from './detailsQueries';

/**
 * These two keys share one space with the reaction ids, which serve as the keys of the remaining
 * tabs.
 */
const SEEN_BY = 'seen_by';
const ALL_REACTIONS = 'all_reactions';

export interface MessageDetailsProps {
  messageId: string;
  reactions?: readonly MessageReaction[] | null;
  seenByCount?: number;
  isSeenByAvailable: boolean;
  isReactionsAvailable: boolean;
}

function Total({ name, icon, count }: { name: string; icon: ReactNode; count: number }) {
  return (
    <span className="reaction-counter message-details__total">
      <span role="img" aria-label={name}>
        {icon}
      </span>
      <span className="reaction-counter__counter">{count}</span>
    </span>
  );
}

/**
 * The order matters, because the first item becomes the tab that is active at opening. A tab
 * without entries is left out, so a count of zero readers gives no tab.
 */
function useTabItems({ reactions, seenByCount = 0, isSeenByAvailable, isReactionsAvailable }: MessageDetailsProps) {
  const { t } = reactionTexts();
  const items: { key: string; label: ReactNode }[] = [];
  if (isSeenByAvailable && seenByCount > 0) {
    items.push({
      key: SEEN_BY,
      label: <Total name={t('seen-by')} icon={<Icon.DoubleCheckmark />} count={seenByCount} />,
    });
  }
  if (isReactionsAvailable && reactions?.length) {
    // Counts reactions, not kinds: 👍 2 and 🔥 3 make 5. `Total` prints the number in full, without
    // the shortening used in chips.
    const total = reactions.reduce((sum, { count }) => sum + count, 0);
    items.push({ key: ALL_REACTIONS, label: <Total name={t('reactions')} icon={<Icon.Heart />} count={total} /> });
    for (const { id, type, emoji, path, count } of reactions) {
      items.push({ key: id, label: <ReactionCounter type={type} emoji={emoji} path={path} counter={count} /> });
    }
  }
  return items;
}

export function MessageDetails(props: MessageDetailsProps) {
  const items = useTabItems(props);
  // Read on the first render only, so tabs that appear later do not move the user away from the
  // current one.
  const [activeKey, setActiveKey] = useState(items[0]?.key ?? SEEN_BY);

  // The next opening shows who has read and reacted by then.
  useEffect(
    () => () => removeQueryBatch([[MessageDetailsSeenByQueries.baseKey], [MessageDetailsReactionsQueries.baseKey]]),
    [],
  );

  // The `key` on the reactions list mounts a new one for each tab, so nothing kept inside it, such
  // as the scroll position, passes from one reaction to another.
  return (
    <>
      <Tabs
        items={items}
        activeKey={activeKey}
        onChange={setActiveKey}
        tabsCount={4.6}
        className="message-details__tabs"
      />
      {activeKey === SEEN_BY ? (
        <MessageDetailsSeenBy messageId={props.messageId} />
      ) : (
        <MessageDetailsReactions
          key={activeKey}
          messageId={props.messageId}
          reactionId={activeKey === ALL_REACTIONS ? undefined : activeKey}
        />
      )}
    </>
  );
}
