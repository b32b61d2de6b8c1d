interface MenuItem {
  option: unknown;
  submenu?: this[];
}

/** The items whose option is available. Submenus are filtered too, and replaced on their items. */
export function checkAvailabilityItemInContextMenu<Item extends MenuItem>(
  items: readonly Item[],
  isAvailable: ((option: Item['option']) => unknown) | null | undefined,
): Item[] | false {
  if (typeof isAvailable !== 'function') return false;
  return items.filter((item) => {
    if (item.submenu) item.submenu = checkAvailabilityItemInContextMenu(item.submenu, isAvailable) || [];
    return isAvailable(item.option);
  });
}
