/*
 * Draws the two lists of the message details, readers and reactions, as rows of people. Each list
 * starts its infinite query and gives the result to `PagedList`, which removes repeats and asks
 * for the next page as the end comes into view. The rows differ only in the extras passed to
 * `PersonRow`: a read mark for readers, the given reaction for reactions.
 */
import { type UseInfiniteQueryResult, useInfiniteQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import _ from 'underscore';
import { AVATAR_SIZE } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { List, useNextPageInView } from '../../components/kit/lists';
import { AvatarContainer } from '../../components/kit/resources';
import { useDateTimeFormat } from '../../core/i18n';
import { REACTION_TYPE } from '../../records/messages';
import { ReactionCounterNew, ReactionPicture } from '../chips/ReactionCounter';
import { reactionTexts } from '../reactionTexts';
import { MessageDetailsReactionsQueries, MessageDetailsSeenByQueries } from './detailsQueries';

/**
 * `time` is the moment of reading or of reacting. The thumbnail may be absent, and the avatar then
 * gets no `src`.
 */
interface PersonRowProps {
  person: { name: string; avatar: { thumbnail?: { nameOnServer?: string } } };
  time: number;
  mark?: ReactNode;
  reaction?: ReactNode;
}

function PersonRow({ person, time, mark, reaction }: PersonRowProps) {
  const { formatDate, formatTime } = useDateTimeFormat();
  const when = reactionTexts().t('read-at', { date: formatDate(time), time: formatTime(time) });
  return (
    <div className="message-details__row">
      <List.Content
        img={<AvatarContainer src={person.avatar.thumbnail?.nameOnServer} size={AVATAR_SIZE.LG} />}
        title={person.name}
        description={
          <span className="message-details__time">
            {mark}
            {when}
          </span>
        }
      />
      {reaction}
    </div>
  );
}

/**
 * Entries arrive already flattened into one array by the query's `select`. When one new entry
 * pushes the fiftieth onto page two, it comes twice; the first copy is kept, so `_id` stays unique
 * as the item key.
 */
function PagedList<Entry extends { _id: string }>({
  query,
  renderItem,
}: {
  query: UseInfiniteQueryResult<Entry[]>;
  renderItem: (entry: Entry) => ReactNode;
}) {
  const fetchItemRef = useNextPageInView(query);
  // Somebody who reads or reacts between two pages shifts the second by one.
  const items = _.uniq(query.data ?? [], '_id');
  return (
    <div className="message-details__list">
      <List
        items={items}
        itemKey="_id"
        renderItem={renderItem}
        isLoading={query.isFetching}
        fetchItemRef={fetchItemRef}
      />
    </div>
  );
}

export function MessageDetailsSeenBy({ messageId }: { messageId: string }) {
  const mark = <Icon.DoubleCheckmark className="message-details__read" />;
  return (
    <PagedList
      query={useInfiniteQuery(MessageDetailsSeenByQueries.list(messageId))}
      renderItem={(reader) => <PersonRow person={reader} time={reader.messageReadAt} mark={mark} />}
    />
  );
}

/**
 * Picks the picture by type, as `ReactionCounter` does, but without a count, since a row stands
 * for one person's reaction.
 */
function GivenReaction({ type, emoji, path }: { type: string; emoji?: string; path: string | null }) {
  if (type === REACTION_TYPE.CUSTOM) return <ReactionPicture path={path} className="reaction-counter__custom" />;
  return <ReactionCounterNew.Emoji emoji={emoji} />;
}

/** Without a `reactionId` it lists all, and each row shows which one it is. */
export function MessageDetailsReactions({ messageId, reactionId }: { messageId: string; reactionId?: string }) {
  // With a `reactionId` the `reaction` prop becomes `false`, which React draws as nothing: the tab
  // already says which reaction it is.
  return (
    <PagedList
      query={useInfiniteQuery(MessageDetailsReactionsQueries.list(messageId, reactionId))}
      renderItem={({ user, reaction, datetime }) => (
        <PersonRow person={user} time={datetime} reaction={!reactionId && <GivenReaction {...reaction} />} />
      )}
    />
  );
}
