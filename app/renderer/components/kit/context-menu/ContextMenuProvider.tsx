/*
 * Shows the menu next to its children while the store says it is open, and closes it if rendering
 * it throws. A new position object yields a new key, which mounts a fresh boundary and menu.
 */
import { type ReactNode, useMemo } from 'react';
import { useStore } from '../../../../shared/stores';
import { ErrorBoundary } from '../../islands';
import { ContextMenuStore, closeMenu, openMenu } from './ContextMenuStore';
import { OpenMenu } from './OpenMenu';

const menuActions = { openMenu, closeMenu };

export const useContextMenu = () => menuActions;

export function ContextMenuProvider({ children }: { children?: ReactNode }) {
  // Compared by reference: opening again at the same x and y still counts as new.
  const opening = useStore(ContextMenuStore, (state) => (state.isOpen ? state.position : null), Object.is);
  // Each opening starts afresh: a view may have emptied the container under the previous menu.
  const key = useMemo(() => opening && crypto.randomUUID(), [opening]);
  return (
    <>
      {children}
      {key && (
        <ErrorBoundary key={key} name="ContextMenu" onError={closeMenu}>
          <OpenMenu />
        </ErrorBoundary>
      )}
    </>
  );
}
