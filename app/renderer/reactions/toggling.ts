import { useCallback } from 'react';
import { createGlobalHandlerStoreModule, SocketStore } from '../connection/socket';
import { AvailabilityFeaturesStore } from '../connection/system';
import { type MessageReaction, mergeReactions, type ReactionChange } from '../records/messages';

export const REACTIONS_SOCKET = {
  ADD_REACTION: 'add_reaction',
  DELETE_REACTION: 'delete_reaction',
  REACTIONS_CHANGED: 'reactions_changed',
} as const;

export interface ReactionsUpdate {
  roomId: string;
  messages: { messageId: string; reactions: ReactionChange[] }[];
}

export type ToggleReaction = (isMine: boolean, reactionId: string, messageId: string) => void;

/** What a message view gives its chips and its picker. */
export interface ReactionHandlers {
  onAddReaction(reactionId: string, messageId: string): void;
  onRemoveReaction(reactionId: string, messageId: string): void;
}

export const ReactionsChangedGlobalHandlerStore = createGlobalHandlerStoreModule('ReactionsChangedGlobalHandlerStore');

/** Changes nothing on the screen: chips follow the server's announcement. */
export function useToggleMessageReaction(): ToggleReaction {
  const { isReactionsAvailable } = AvailabilityFeaturesStore.use.featuresAvailability();
  const socket = SocketStore.use.socket();
  return useCallback(
    (isMine, reactionId, messageId) => {
      const event = isMine ? REACTIONS_SOCKET.DELETE_REACTION : REACTIONS_SOCKET.ADD_REACTION;
      if (isReactionsAvailable) socket?.emit(event, { messageId, reactionId });
    },
    [isReactionsAvailable, socket],
  );
}

/** For the cached lists. Whoever both took a reaction back and gave it in one change has it. */
export function updateReactionsInMessage(
  reactions: readonly MessageReaction[] | null | undefined,
  changes: readonly ReactionChange[],
): MessageReaction[] {
  const settled = changes.map((change) => ({ ...change, del: change.del?.filter((id) => !change.add?.includes(id)) }));
  // Checked records know an absent emoji, but no null.
  return mergeReactions(reactions, settled).map((reaction) => ({ ...reaction, emoji: reaction.emoji ?? undefined }));
}
