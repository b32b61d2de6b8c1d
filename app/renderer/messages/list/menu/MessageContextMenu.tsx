import { type PropsWithChildren, useEffect } from 'react';
import { closeMenu } from '../../../components/kit/context-menu';

/** Mounted once beside a list. The page draws the menu; this sees to it that no menu outlives its chat. */
export function MessageContextMenu({ children }: PropsWithChildren) {
  useEffect(() => closeMenu, []);
  return children;
}
