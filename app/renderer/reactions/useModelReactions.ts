import { useCallback, useSyncExternalStore } from 'react';
import type { MessageModel, MessageReaction } from '../records/messages';

/** Reads one attribute: the model's `toJSON` would format the whole message for every reaction. */
export function useModelReactions(model: MessageModel): MessageReaction[] {
  const subscribe = useCallback(
    (onChange: () => void) => {
      model.on('change:reactions', onChange);
      return () => void model.off('change:reactions', onChange);
    },
    [model],
  );
  const reactions = useSyncExternalStore(subscribe, () => model.get('reactions'));
  return Array.isArray(reactions) ? reactions : [];
}
