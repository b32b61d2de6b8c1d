/*
 * Toggles the sidebar through the shared store: a click writes the opposite of `isOpen`, the
 * button redraws from it, and MainLayoutView, subscribed to the same store, hides or shows the
 * element.
 */
import { Icon } from '../../components/kit/icons';
import { frameTexts } from '../frameTexts';
import { sidebarStore } from './sidebarStore';

export function SidebarButton() {
  const isOpen = sidebarStore.use.isOpen();
  const setOpen = sidebarStore.use.setOpen();
  return (
    <button
      type="button"
      className="sidebar-button ui-icon-button"
      aria-label={frameTexts().t(isOpen ? 'hide-sidebar' : 'show-sidebar')}
      aria-controls="sidebar"
      aria-expanded={isOpen}
      onClick={() => setOpen(!isOpen)}
    >
      {isOpen ? <Icon.HamburgerCollapse /> : <Icon.HamburgerExpand />}
    </button>
  );
}
