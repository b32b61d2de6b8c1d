/*
 * Shows a popover with tabs and a search field, anchored to a button near the middle of the page.
 * It opens at once, and the button then toggles it.
 */
import $ from 'jquery';
import type { GalleryPage } from '../../ui/GalleryPage';
import { SearchComponent, SearchInputModel } from './controls/search';
import { TabsComponent, TabsModel } from './controls/tabs';
import { PopoverView } from './overlay';
import { BaseView } from './view';

function panel() {
  const items = ['Emoji', 'Stickers'].map((title) => ({ key: title, title, isAllowed: true }));
  const tabs = new TabsComponent({ model: new TabsModel({ items, activeKey: 'Emoji', withUnderline: true }) });
  const search = new SearchComponent({ model: new SearchInputModel() });
  // BaseView has no onShow of its own, so an empty one is added for the popover's subview.
  const view = Object.assign(new BaseView(), { onShow() {} });
  view.$el.css({ width: 320, height: 240 }).append(tabs.render().el, search.render().$el.css('margin', 12));
  return view;
}

export default {
  scenes: {
    panel(place) {
      const anchor = place.appendChild(document.createElement('button'));
      $(anchor).addClass('button').text('Anchor').css({ position: 'fixed', top: 480, left: 520 });
      const popover = new PopoverView({ subview: panel(), padding: 8 });
      $('#popover-wrapper').append(popover.render().el);
      popover.show(anchor);
      // The state is read at each click, so the button stays right however the popover was last
      // closed. Clicks pass 200, the first showing passes nothing.
      anchor.onclick = () => (popover.isVisible ? popover.hide(200) : popover.show(anchor, 200));
    },
  },
} satisfies GalleryPage;
