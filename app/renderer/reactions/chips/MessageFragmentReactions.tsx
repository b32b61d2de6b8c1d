/*
 * Draws reaction chips from plain data instead of a model. The type of each reaction picks a chip
 * component, which puts its content into the shared button and counter. Feature availability
 * decides whether chips appear, and the active chat whether they can be pressed.
 */
import type { PropsWithChildren } from 'react';
import { AvailabilityFeaturesStore } from '../../connection/system';
import { CHAT_TYPES } from '../../core/consts';
import { useActiveChatContext } from '../../records/chats';
import { type MessageReaction, REACTION_TYPE } from '../../records/messages';
import type { ToggleReaction } from '../toggling';
import { ReactionButton, type ReactionButtonProps } from './ReactionButton';
import { ReactionCounterNew } from './ReactionCounter';
import { useCustomReaction } from './useCustomReaction';

type ChipProps = Omit<ReactionButtonProps, 'children'> & { reaction: MessageReaction };

function ReactionEmoji({ reaction, ...button }: ChipProps) {
  return (
    <ReactionButton {...button}>
      <ReactionCounterNew count={reaction.count} content={<ReactionCounterNew.Emoji emoji={reaction.emoji} />} />
    </ReactionButton>
  );
}

/**
 * Needs a component of its own because the hook keeps the loading state of one picture, and hooks
 * cannot be called inside the `map` below.
 */
function ReactionCustom({ reaction, ...button }: ChipProps) {
  const { content, isLoading } = useCustomReaction(reaction.path);
  return (
    <ReactionButton {...button} isLoading={isLoading}>
      <ReactionCounterNew count={reaction.count} content={content} />
    </ReactionButton>
  );
}

/**
 * Keyed by plain strings, so a type that is not listed gives `undefined` and its reaction is left
 * out instead of failing.
 */
const CHIP_OF_TYPE = new Map<string, typeof ReactionEmoji>([
  [REACTION_TYPE.EMOJI, ReactionEmoji],
  [REACTION_TYPE.CUSTOM, ReactionCustom],
]);

interface MessageFragmentReactionsProps {
  messageId: string;
  reactions?: readonly MessageReaction[] | null;
  toggleMessageReaction?: ToggleReaction;
}

/** The chips of a message in a component list. */
export function MessageFragmentReactions({
  messageId,
  reactions,
  toggleMessageReaction,
}: MessageFragmentReactionsProps) {
  const { isReactionsAvailable } = AvailabilityFeaturesStore.use.featuresAvailability();
  const { chat } = useActiveChatContext();
  // Must stay below both hooks, since React needs the same hooks on every render.
  if (!isReactionsAvailable) return null;
  // Only rooms can forbid reactions. A room chat whose `room` is absent counts as forbidding them.
  const disabled = chat.chatType === CHAT_TYPES.ROOM && !chat.room?.allowReactions;
  return reactions?.map((reaction) => {
    const { id, type, myReaction } = reaction;
    const Chip = CHIP_OF_TYPE.get(type);
    const toggle = () => toggleMessageReaction?.(myReaction, id, messageId);
    return Chip && <Chip key={id} reaction={reaction} isMine={myReaction} disabled={disabled} onClick={toggle} />;
  });
}

MessageFragmentReactions.Wrapper = ({ children }: PropsWithChildren) => (
  <div className="reaction-chips">{children}</div>
);
