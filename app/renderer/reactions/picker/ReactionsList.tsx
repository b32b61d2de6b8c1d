import { useState } from 'react';
import { Skeleton } from '../../components/kit/lists';
import { AvailabilityFeaturesStore } from '../../connection/system';
import { REACTION_TYPE } from '../../records/messages';
import type { Reaction } from '../catalogue/reactionsQueries';
import { useCatalogue } from '../catalogue/useCatalogue';
import { ReactionCounterNew } from '../chips/ReactionCounter';
import { useCustomReaction } from '../chips/useCustomReaction';
import { useToggleMessageReaction } from '../toggling';
import { PickerCell, PickerFrame, SeeMoreCell } from './PickerFrame';

const ItemLoader = () => <Skeleton.Circle className="reactions-select__skeleton" />;

function Loader() {
  return (
    <div className="reactions-select__list" aria-busy="true">
      {[1, 2, 3, 4, 5, 6].map((cell) => (
        <ItemLoader key={cell} />
      ))}
    </div>
  );
}

interface ReactionsItemProps {
  reaction: Reaction;
  isMyReactionSet: boolean;
  messageId: string;
  onClick?(): void;
}

function ReactionsItem({ reaction, isMyReactionSet, messageId, onClick }: ReactionsItemProps) {
  const toggle = useToggleMessageReaction();
  const isCustom = reaction.type === REACTION_TYPE.CUSTOM;
  const { content, isLoading } = useCustomReaction(isCustom ? reaction.path : null);
  const pick = () => {
    toggle(isMyReactionSet, reaction._id, messageId);
    onClick?.();
  };
  return (
    <PickerCell isMine={isMyReactionSet} isLoading={isLoading} onClick={pick}>
      {isCustom ? content : <ReactionCounterNew.Emoji emoji={reaction.emoji} />}
      {isLoading && <ItemLoader />}
    </PickerCell>
  );
}

interface ReactionsListProps {
  messageId: string;
  myReactionsIds: readonly string[];
  onOpen?(): void;
  onReactionClick?(): void;
}

function Strip({ messageId, myReactionsIds, onOpen, onReactionClick }: ReactionsListProps) {
  const [isOpen, setOpen] = useState(false);
  const { reactions, isLoading, sentinelRef } = useCatalogue(isOpen);
  const open = () => {
    setOpen(true);
    onOpen?.();
  };
  return (
    <PickerFrame isOpen={isOpen} loader={isLoading && <Loader />} sentinelRef={sentinelRef}>
      {reactions.map((reaction) => (
        <ReactionsItem
          key={reaction._id}
          reaction={reaction}
          isMyReactionSet={myReactionsIds.includes(reaction._id)}
          messageId={messageId}
          onClick={onReactionClick}
        />
      ))}
      {!isOpen && <SeeMoreCell onClick={open} />}
    </PickerFrame>
  );
}

/** The picker above the menu of a message in a component list. */
export function ReactionsList(props: ReactionsListProps) {
  const { isReactionsAvailable } = AvailabilityFeaturesStore.use.featuresAvailability();
  return isReactionsAvailable && <Strip {...props} />;
}
