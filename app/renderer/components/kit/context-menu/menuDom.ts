/*
 * Finds and measures the page elements that the menu's placement, focus and dismissal depend on.
 */
import type { Size } from '../../view';
import { pageElement } from '../pageElement';
import { type Edges, roomInside } from './placement';

export const menuContainer = () =>
  pageElement('context-menu-wrapper', '[ContextMenuInner] Failed while trying to create context menu');

export const pageRoom = (): Edges =>
  roomInside(pageElement('page', '[ContextMenuList] Failed while trying to show context menu').getBoundingClientRect());

/**
 * A missing element counts as zero by zero.
 */
export const sizeOf = (element: Element | null): Size => element?.getBoundingClientRect() ?? { width: 0, height: 0 };

/** A list that is too long for the room scrolls inside it. */
export function fitInto(frame: HTMLElement, room: Edges): Size {
  // The limit must be set before measuring, so that the size returned is the capped one.
  frame.style.maxHeight = `${room.bottom - room.top}px`;
  return sizeOf(frame);
}

/**
 * Relies on rows omitting aria-disabled altogether when enabled.
 */
export const enabledEntries = (list: Element | null) => [
  ...(list?.querySelectorAll<HTMLElement>('[role="menuitem"]:not([aria-disabled])') ?? []),
];

/**
 * The document itself is no Element and counts as outside.
 */
export const isInMenu = (target: EventTarget | null) =>
  target instanceof Element && !!target.closest('[data-context-menu]');
