/*
 * Stages a context menu in three situations: with a submenu, with an attached component, and with
 * sixty entries. Each scene builds its entries with one helper and hands them to a second one,
 * which puts an anchor button into the given place, opens the menu on it and draws the overlay.
 */
import $ from 'jquery';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { ContextMenuComponent, type ContextMenuItem, ContextMenuModel } from '.';

function item(title: string, iconType?: string, more: Partial<ContextMenuItem> = {}): ContextMenuItem {
  return { option: title, title, icon: iconType ? { iconType, iconNamespace: 'actions' } : undefined, ...more };
}

/**
 * The anchor is already in the page when the model receives it, because the arguments are
 * evaluated first. The attributes are spread last, so a scene may also replace `items` or
 * `$targetEl`.
 */
function open(place: HTMLElement, items: ContextMenuItem[], attributes = {}): ContextMenuComponent {
  const $targetEl = $('<button class="button">Anchor</button>').css({ position: 'fixed', top: 120, left: 280 });
  const model = new ContextMenuModel({ items, $targetEl: $targetEl.appendTo(place), ...attributes });
  const menu = new ContextMenuComponent({ model }).open();
  menu.renderOverlay();
  return menu;
}

const Reactions = () => <div className="ui-menu">An attached component</div>;

export default {
  scenes: {
    submenu: (place) => {
      const submenu = [item('Bold'), item('Italic'), item('Strikethrough', undefined, { isDisabled: true })];
      const items = [
        item('Search', 'search'),
        item('Formatting', 'more', { submenu }),
        item('An entry whose title needs a second line', 'close'),
        item('Clear', 'clear', { isDisabled: true }),
      ];
      const menu = open(place, items, { width: 240, cursorPosition: { clientX: 320 } });
      // No pointer moves here, so the event is triggered by hand, on the entry whose `option` is
      // its title, as `item` sets it.
      menu.$('[data-option="Formatting"]').trigger('mousemove');
    },
    attached: (place) => {
      const attributes = { innerOffsets: 'with-offset', subviewPosition: 'top', subview: { component: Reactions } };
      open(place, [item('Reply'), item('Forward'), item('Delete')], attributes);
    },
    long: (place) => {
      open(
        place,
        Array.from({ length: 60 }, (_, index) => item(`Entry ${index + 1}`)),
      );
    },
  },
} satisfies GalleryPage;
