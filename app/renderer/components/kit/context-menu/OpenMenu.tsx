/*
 * Renders the open menu into its container, places it, holds the focus and closes it when the user
 * turns elsewhere. After React has put the elements on the page, a layout effect measures them,
 * writes the list's place to the store and sets the attached part's place directly on its style.
 * The store change then renders the list at its final offset.
 */
import clsx from 'clsx';
import { type KeyboardEvent, type SyntheticEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from '../../../../shared/stores';
import { isLostToDialog, moveFocusByKey, trapFocus } from '../../focus';
import { PrivatePortal } from '../../islands';
import { keepEnterInside, useEscapeKey } from '../keys';
import styles from './ContextMenu.module.css';
import { ContextMenuList } from './ContextMenuList';
import { ContextMenuStore, closeMenu } from './ContextMenuStore';
import { enabledEntries, fitInto, isInMenu, menuContainer, pageRoom, sizeOf } from './menuDom';
import { keepInside, type Point, placeList, SUBVIEW_GAP } from './placement';

/** A press or the wheel elsewhere, and anything that moves the page under the menu, closes it. */
function useDismissal() {
  useEscapeKey(closeMenu);
  useEffect(() => {
    // Listening in the capture phase hears the press even if a handler on the page stops it from
    // bubbling.
    const closeIfOutside = (event: Event) => isInMenu(event.target) || closeMenu();
    const listening = new AbortController();
    const { signal } = listening;
    document.addEventListener('mousedown', closeIfOutside, { capture: true, signal });
    document.addEventListener('wheel', closeIfOutside, { capture: true, passive: true, signal });
    window.addEventListener('resize', closeMenu, { signal });
    window.addEventListener('blur', closeMenu, { signal });
    // One abort removes all four listeners.
    return () => listening.abort();
  }, []);
}

function usePlacement(position: Point, isExpanded: boolean) {
  const list = useRef<HTMLDivElement>(null);
  const attached = useRef<HTMLDivElement>(null);

  // A layout effect runs before the browser paints, so the menu is not seen at its unmeasured
  // place. It runs again for a new position object or when the attached part expands.
  useLayoutEffect(() => {
    const place = () => {
      const room = pageRoom();
      const attachedSize = sizeOf(attached.current);
      // The list gives up room at the top for the attached part and the gap. With a part 40 high
      // and a room starting at 10, the list may start at 58 at the earliest, and the part then
      // lands at 58 - 48 = 10.
      const heightAbove = attached.current ? attachedSize.height + SUBVIEW_GAP : 0;
      if (list.current && !isExpanded) {
        const listRoom = { ...room, top: room.top + heightAbove };
        const { width, height } = fitInto(list.current, listRoom);
        const { x, y } = placeList(position, { width, height }, listRoom);
        ContextMenuStore.getState().setMenuSizes(x, y, width, height);
      }
      if (!attached.current) return;
      // Read after setMenuSizes, so this is the offset just computed and not the one from the last
      // render.
      const { menuOffset } = ContextMenuStore.getState();
      // Once expanded, the part stays where it is and moves just as far as its new size requires.
      const wanted = isExpanded
        ? attached.current.getBoundingClientRect()
        : { x: menuOffset.x, y: menuOffset.y - heightAbove };
      const { x, y } = keepInside(wanted, attachedSize, room);
      Object.assign(attached.current.style, { left: `${x}px`, top: `${y}px` });
    };
    place();
    if (!attached.current) return;
    // The attached part can change size after it is shown, which moves the list as well.
    const observer = new ResizeObserver(place);
    observer.observe(attached.current);
    return () => observer.disconnect();
  }, [position, isExpanded]);

  return { list, attached };
}

/**
 * Used as a ref: React calls it with the element on mount and runs the returned function on
 * removal. It is defined outside the component to keep its identity; a new function on every
 * render would release and set the trap each time.
 */
function holdFocus(menu: HTMLElement | null) {
  const release = trapFocus(menu);
  return () => {
    // A submenu lies outside the trap, which would take a focus there for one that has moved on.
    if (isInMenu(document.activeElement)) (document.activeElement as HTMLElement).blur();
    release();
  };
}

const suppressSystemMenu = (event: SyntheticEvent) => event.preventDefault();

export function OpenMenu() {
  const [items, subview, position, offset, corner] = useStore(
    ContextMenuStore,
    (state) => [state.items, state.subview, state.position, state.menuOffset, state.menuArrowPosition] as const,
  );
  const [isExpanded, setExpanded] = useState(false);
  const { list, attached } = usePlacement(position, isExpanded);
  useDismissal();

  const handleKeyDown = (event: KeyboardEvent) => {
    keepEnterInside(event);
    // While the part is expanded the list is hidden, so arrow keys must not move the focus into
    // it.
    if (!isExpanded) moveFocusByKey(event, enabledEntries(list.current), 'vertical');
  };

  return (
    <PrivatePortal container={menuContainer()}>
      <div
        role="none"
        ref={holdFocus}
        data-context-menu
        onKeyDown={handleKeyDown}
        onContextMenu={suppressSystemMenu}
        onBlur={(event) => isLostToDialog(event) && closeMenu()}
      >
        {subview && (
          <div ref={attached} className={clsx(styles.frame, styles.visible)}>
            {subview(() => setExpanded(true), closeMenu)}
          </div>
        )}
        <div
          ref={list}
          className={clsx(styles.frame, !isExpanded && styles.visible)}
          style={{ top: offset.y, left: offset.x }}
        >
          <ContextMenuList.Main items={items} arrowPosition={corner} />
        </div>
      </div>
    </PrivatePortal>
  );
}
