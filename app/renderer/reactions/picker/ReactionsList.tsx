/*
 * Offers reactions for a message known only by its id and the user's reactions at opening. `Strip`
 * takes the catalogue from `useCatalogue`, five entries at first and the paged list once opened,
 * and marks the user's own by following socket events. Picking a cell toggles the reaction and
 * then tells the menu.
 */
import { useEffect, useState } from 'react';
import { Skeleton } from '../../components/kit/lists';
import { AvailabilityFeaturesStore } from '../../connection/system';
import { APP_EVENTS, channel } from '../../core/bus';
import { getCurrentUser } from '../../core/helpers';
import { REACTION_TYPE } from '../../records/messages';
import type { Reaction } from '../catalogue/reactionsQueries';
import { useCatalogue } from '../catalogue/useCatalogue';
import { ReactionCounterNew } from '../chips/ReactionCounter';
import { useCustomReaction } from '../chips/useCustomReaction';
import { type ReactionsUpdate, useToggleMessageReaction } from '../toggling';
import { PickerCell, PickerFrame, SeeMoreCell } from './PickerFrame';

const ItemLoader = () => <Skeleton.Circle className="reactions-select__skeleton" />;

/**
 * Six placeholders take the room of the collapsed row: five reactions and the see-more cell.
 */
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
  // The hook has to run for every reaction, so an emoji passes `null`, which reports no loading,
  // and the content it returns is not used.
  const { content, isLoading } = useCustomReaction(isCustom ? reaction.path : null);
  // `toggle` gets the present state, not the wanted one: `true` means that the user has this
  // reaction now.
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

/** A menu keeps the properties that it opened with, while the user may react on another device. */
function useOwnReactionIds(messageId: string, atOpening: readonly string[]): readonly string[] {
  // Holds only what differs from the opening: `true` for a reaction given since, `false` for one
  // taken back.
  const [changed, setChanged] = useState<Record<string, boolean>>({});
  useEffect(() => {
    const follow = (update: ReactionsUpdate['messages'][number]) => {
      const me = getCurrentUser()._id ?? '';
      // Updates of other messages are passed over by looping over an empty list.
      for (const { id, add, del } of update.messageId === messageId ? update.reactions : []) {
        const isGiven = Boolean(add?.includes(me));
        // A user named in both `add` and `del` counts as having the reaction. Changes that concern
        // only other people leave the state alone, so they cause no render.
        if (isGiven || del?.includes(me)) setChanged((known) => ({ ...known, [id]: isGiven }));
      }
    };
    channel('socket-channel').on(APP_EVENTS.REACTIONS_CHANGED, follow);
    // `off` needs the same function that `on` was given, which is why `follow` lives inside the
    // effect.
    return () => void channel('socket-channel').off(APP_EVENTS.REACTIONS_CHANGED, follow);
  }, [messageId]);
  // With `a` at opening and then `a` taken back and `b` given, the result is `b` alone. An id may
  // occur twice here, which does no harm to the `includes` check in `Strip`.
  return [...atOpening, ...Object.keys(changed)].filter((id) => changed[id] !== false);
}

function Strip({ messageId, myReactionsIds, onOpen, onReactionClick }: ReactionsListProps) {
  const [isOpen, setOpen] = useState(false);
  const { reactions, isLoading, sentinelRef } = useCatalogue(isOpen);
  const ownIds = useOwnReactionIds(messageId, myReactionsIds);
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
          isMyReactionSet={ownIds.includes(reaction._id)}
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
  // `Strip` is not mounted when reactions are unavailable, so neither the catalogue request nor
  // the socket subscription starts.
  const { isReactionsAvailable } = AvailabilityFeaturesStore.use.featuresAvailability();
  return isReactionsAvailable && <Strip {...props} />;
}
