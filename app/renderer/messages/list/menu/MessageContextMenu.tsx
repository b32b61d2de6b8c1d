import { type PropsWithChildren, useEffect } from 'react';
import { closeMenu } from '../../../components/kit/context-menu';
import { useActiveChatContext } from '../../../records/chats';

/** Mounted once beside a list. The page draws the menu; this sees to it that no menu outlives its chat, or one's rights there. */
export function MessageContextMenu({ children }: PropsWithChildren) {
  const { userStatus, readOnly, safeChat } = useActiveChatContext().chat.room ?? {};
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs at each change of what the entries depend on
  useEffect(() => closeMenu, [userStatus, readOnly, safeChat]);
  return children;
}
