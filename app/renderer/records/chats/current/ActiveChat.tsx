/*
 * Hands the open chat to the components below as plain data rather than as the record. `Legacy`
 * listens to the record and renders again when it changes, and readers get the result through
 * `useActiveChatContext`.
 */
import { type PropsWithChildren, useMemo } from 'react';
import { createStrictContext, MVC_MODEL_EVENT, useMvcModel, useStrictContext } from '../../../components/islands';
import type { ComponentChat } from '../display/componentChat';
import type { ChatModel } from '../record/ChatModel';

export const activeChatContext = createStrictContext<{ chat: ComponentChat }>();

export function useActiveChatContext(): { chat: ComponentChat } {
  return useStrictContext(activeChatContext);
}

function Legacy({ chat, children }: PropsWithChildren<{ chat: ChatModel }>) {
  const { modelData } = useMvcModel<ComponentChat>({
    model: chat,
    event: MVC_MODEL_EVENT.CHANGE,
    useComponentJSON: true,
  });
  // Keeps the same object while the data is the same, so a render of the parent alone does not
  // render the readers again.
  const value = useMemo(() => ({ chat: modelData }), [modelData]);
  return <activeChatContext.Provider value={value}>{children}</activeChatContext.Provider>;
}

function Default({ children }: PropsWithChildren) {
  // Null also hides a chat that a provider further up gives.
  return <activeChatContext.Provider value={null}>{children}</activeChatContext.Provider>;
}

/** Gives the components below it the open chat, anew at each change of the record. */
export function ActiveChat(props: PropsWithChildren<{ chat: ChatModel }>) {
  return <Legacy {...props} />;
}

ActiveChat.Legacy = Legacy;
ActiveChat.Default = Default;
