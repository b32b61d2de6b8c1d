/*
 * Draws a context menu's list, its entries and the submenu of the active entry. An entry becomes
 * active by pointer or focus: it measures its own edges, stores its id in ContextMenuStore and
 * renders its submenu in a portal. The submenu then measures itself and takes its place from those
 * edges and the menu's own position in the store. Keys lead into the submenu and back out, with
 * the focus moved by hand each time.
 */
import clsx from 'clsx';
import { type KeyboardEvent, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useStore } from '../../../../shared/stores';
import { moveFocusByKey, takeFocus } from '../../focus';
import { PrivatePortal } from '../../islands';
import styles from './ContextMenu.module.css';
import { ContextMenuStore, type MenuEntry } from './ContextMenuStore';
import { MenuEntryRow, type MenuItemProps } from './MenuEntryRow';
import { enabledEntries, fitInto, menuContainer, pageRoom } from './menuDom';
import { type Corner, cornerOf, placeSubmenu } from './placement';

// List, entry and submenu render one another, so they share a file.

interface ListProps {
  items: MenuEntry[];
  /**
   * Used as a style property set to 0, here on the list and in a submenu on its frame too.
   */
  arrowPosition: Corner;
  isSubmenu?: boolean;
}

export function ContextMenuList({ items, arrowPosition, isSubmenu }: ListProps) {
  // Entries of a submenu are plain rows that open nothing, so menus nest one level deep.
  const Item = isSubmenu ? SubmenuItem : MainItem;
  return (
    // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list is the usual carrier of a menu
    <ul role="menu" data-testid="context-menu" className={clsx('ui-menu', styles.root)} style={{ [arrowPosition]: 0 }}>
      {items.map((entry) => (
        <Item key={entry.id} {...entry} />
      ))}
    </ul>
  );
}

ContextMenuList.Main = (props: Omit<ListProps, 'isSubmenu'>) => <ContextMenuList {...props} />;
ContextMenuList.Submenu = (props: Omit<ListProps, 'isSubmenu'>) => <ContextMenuList {...props} isSubmenu />;

function SubmenuItem(entry: MenuEntry) {
  return <MenuEntryRow {...entry} isSubmenu />;
}

/**
 * These are KeyboardEvent.key values, and ' ' is the space bar.
 */
const OPENING_KEYS = ['ArrowRight', 'Enter', ' '];

function MainItem(entry: MenuEntry) {
  const { id, submenu, isDisabled } = entry;
  const row = useRef<HTMLLIElement>(null);
  const submenuFrame = useRef<HTMLDivElement>(null);
  // Unset until the entry is first activated. The submenu waits for it, as it cannot be placed
  // without the edges.
  const [edges, setEdges] = useState<{ top: number; bottom: number }>();
  // Selects a boolean, so a change of the active item re-renders just the entries that gain or
  // lose that state.
  const isActive = useStore(ContextMenuStore, (state) => state.activeItem === id);

  const activate = () => {
    if (isDisabled || !row.current) return;
    const { top, bottom } = row.current.getBoundingClientRect();
    // The rectangle is relative to the viewport, and adding scrollY turns it into page
    // coordinates: a top of 120 on a page scrolled by 300 becomes 420.
    setEdges({ top: top + scrollY, bottom: bottom + scrollY });
    ContextMenuStore.getState().setActiveItem(id);
  };

  const enterSubmenu = (event: KeyboardEvent) => {
    if (!submenu?.length || !OPENING_KEYS.includes(event.key)) return;
    event.preventDefault();
    // The submenu has to be in the document before the next line looks for its first entry. An
    // ordinary update would render only after this handler, with the frame's ref still empty.
    flushSync(activate);
    takeFocus(enabledEntries(submenuFrame.current)[0]);
  };

  return (
    <>
      <MenuEntryRow
        {...entry}
        ref={row}
        isActive={isActive}
        // Not on entering: a menu that opens under a resting pointer would close the submenu that a key has opened.
        onMouseMove={isActive ? undefined : activate}
        onFocus={activate}
        onKeyDown={enterSubmenu}
      />
      {isActive && edges && !!submenu?.length && (
        <ContextMenuSubmenu
          ref={submenuFrame}
          items={submenu}
          {...edges}
          onLeave={() => takeFocus(enabledEntries(row.current)[0])}
        />
      )}
    </>
  );
}

export const MenuItem = Object.assign((props: MenuItemProps) => <MenuEntryRow {...props} />, {
  Main: MainItem,
  Submenu: SubmenuItem,
});

interface SubmenuProps {
  items: MenuEntry[];
  /** The edges of the entry that it belongs to. */
  top: number;
  bottom: number;
  ref?: RefObject<HTMLDivElement | null>;
  onLeave?: () => void;
}

export function ContextMenuSubmenu({ items, top, bottom, ref, onLeave }: SubmenuProps) {
  const ownRef = useRef<HTMLDivElement>(null);
  // MainItem passes a ref to reach the entries. Without one the submenu still needs its own for
  // measuring.
  const frame = ref ?? ownRef;
  const [{ x, y, corner }, setPlace] = useState({ x: 0, y: 0, corner: cornerOf(true, true) });

  // Runs before the browser paints, so the starting place at 0, 0 is not seen. The size is known
  // only once the frame is in the document.
  useLayoutEffect(() => {
    if (!frame.current) return;
    // Read without subscribing: a later change in the store does not move an open submenu until
    // its edges change.
    const { menuOffset, menuRect } = ContextMenuStore.getState();
    const room = pageRoom();
    setPlace(placeSubmenu({ ...menuOffset, ...menuRect }, { top, bottom }, fitInto(frame.current, room), room));
  }, [frame, top, bottom]);

  const handleKeyDown = (event: KeyboardEvent) => {
    // A key that has moved the focus here stops, so that no outer handler acts on it as well.
    // Other keys pass on.
    if (event.key === 'ArrowLeft') onLeave?.();
    else if (moveFocusByKey(event, enabledEntries(frame.current), 'vertical')) event.stopPropagation();
  };

  return (
    <PrivatePortal container={menuContainer()}>
      <div
        role="none"
        ref={frame}
        data-context-menu
        className={clsx(styles.frame, styles.visible)}
        style={{ top: y, left: x, [corner]: 0 }}
        onKeyDown={handleKeyDown}
      >
        <ContextMenuList.Submenu items={items} arrowPosition={corner} />
      </div>
    </PrivatePortal>
  );
}
