/*
 * Offers reactions for a message that has a model. The catalogue comes from `useCatalogue`, and
 * the user's own marks are read from the model's reactions on each render, so no separate record
 * of changes is kept here. A pick calls the add or the remove handler and then closes the menu.
 */
import { useState } from 'react';
import { Icon } from '../../components/kit/icons';
import { type MessageModel, REACTION_TYPE } from '../../records/messages';
import type { Reaction } from '../catalogue/reactionsQueries';
import { useCatalogue } from '../catalogue/useCatalogue';
import { ReactionCounterNew, ReactionPicture } from '../chips/ReactionCounter';
import type { ReactionHandlers } from '../toggling';
import { useModelReactions } from '../useModelReactions';
import { PickerCell, PickerFrame, SeeMoreCell } from './PickerFrame';

/**
 * Uses the picture that handles its own failure, so these cells have no loading state to pass on.
 */
function ReactionsSelectIconByType({ type, emoji, path }: Reaction) {
  if (type === REACTION_TYPE.CUSTOM) return <ReactionPicture path={path} className="reactions-select__custom" />;
  return <ReactionCounterNew.Emoji emoji={emoji} />;
}

interface ReactionsSelectItemProps {
  reaction: Reaction;
  isMine: boolean;
  /**
   * Receives the state before the click, from which `pick` chooses between adding and removing.
   */
  onClick(reactionId: string, isMine: boolean): void;
}

function ReactionsSelectItem({ reaction, isMine, onClick }: ReactionsSelectItemProps) {
  return (
    <PickerCell isMine={isMine} onClick={() => onClick(reaction._id, isMine)}>
      <ReactionsSelectIconByType {...reaction} />
    </PickerCell>
  );
}

interface ReactionsSelectProps extends ReactionHandlers {
  model: MessageModel;
  /** These two come from the menu. */
  onClose?(): void;
  onOpenFullList?(): void;
}

/** The picker above the menu of a message in the history. */
export function ReactionsSelect({
  model,
  onAddReaction,
  onRemoveReaction,
  onClose,
  onOpenFullList,
}: ReactionsSelectProps) {
  // Only ever goes from collapsed to open; a collapsed strip comes back with a new mount.
  const [isOpen, setOpen] = useState(false);
  const { reactions, isLoading, sentinelRef } = useCatalogue(isOpen);
  const given = useModelReactions(model);

  const pick = (reactionId: string, isMine: boolean) => {
    (isMine ? onRemoveReaction : onAddReaction)(reactionId, model.get('_id') ?? '');
    onClose?.();
  };
  // The state changes first, which switches the catalogue to the paged query, and then the menu is
  // told.
  const open = () => {
    setOpen(true);
    onOpenFullList?.();
  };

  // `false` when nothing is loading, which `PickerFrame` takes as the sign to draw the cells.
  const loader = isLoading && <Icon.Loader className="reactions-select__loader" />;
  return (
    <PickerFrame isOpen={isOpen} loader={loader} sentinelRef={sentinelRef}>
      {reactions.map((reaction) => {
        // The model lists reactions given by anybody, so a matching id is not enough: `myReaction`
        // has to be set as well.
        const isMine = given.some(({ id, myReaction }) => myReaction && id === reaction._id);
        return <ReactionsSelectItem key={reaction._id} reaction={reaction} isMine={isMine} onClick={pick} />;
      })}
      {!isOpen && <SeeMoreCell onClick={open} />}
    </PickerFrame>
  );
}
