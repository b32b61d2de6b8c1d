/*
 * Gives components a function that opens the pin or unpin modal. The controls come from a context
 * rather than from the stores, so whoever provides the context decides which modal answers.
 */
import { useCallback } from 'react';
import { createStrictContext, useStrictContext } from '../../components/islands';
import type { MessageModalControls, MessageToPin, MessageToUnpin } from './modalStores';

export const messagePinContext = createStrictContext<MessageModalControls<MessageToPin>>();

export const messageUnpinContext = createStrictContext<MessageModalControls<MessageToUnpin>>();

export function useMessagePin(): (message: MessageToPin) => void {
  const { open } = useStrictContext(messagePinContext);
  // Passes the message alone, so no close callback is set. The function stays the same for as long
  // as `open` does.
  return useCallback((message) => open(message), [open]);
}

export function useMessageUnpin(): (message: MessageToUnpin) => void {
  const { open } = useStrictContext(messageUnpinContext);
  return useCallback((message) => open(message), [open]);
}
