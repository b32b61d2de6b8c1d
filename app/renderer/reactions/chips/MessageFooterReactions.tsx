/*
 * Draws one chip for each reaction of a message model and sends a click to the add or the remove
 * handler, depending on whether the user has already given it.
 */
import type { MessageModel } from '../../records/messages';
import type { ReactionHandlers } from '../toggling';
import { useModelReactions } from '../useModelReactions';
import { ReactionButton } from './ReactionButton';
import { ReactionCounter } from './ReactionCounter';

/** The chips of a message in the history, the most given first. */
export function MessageFooterReactions({
  model,
  onAddReaction,
  onRemoveReaction,
}: ReactionHandlers & { model: MessageModel }) {
  // Sorting works in place, so a copy is sorted. Equal counts keep the order of the model.
  const reactions = [...useModelReactions(model)].sort((a, b) => b.count - a.count);
  return reactions.map(({ id, type, emoji, path, count, myReaction }) => (
    <ReactionButton
      key={id}
      isMine={myReaction}
      onClick={() => (myReaction ? onRemoveReaction : onAddReaction)(id, model.get('_id') ?? '')}
    >
      <ReactionCounter type={type} emoji={emoji} path={path} counter={count} />
    </ReactionButton>
  ));
}
