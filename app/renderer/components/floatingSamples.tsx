/*
 * Opens each kind of floating view with sample content and returns something that can be removed.
 * The callers loop over the record, so a kind added here is tested and timed without further work.
 * Openers that need a place to attach to use the given anchor, and the popup ignores it.
 */
import $ from 'jquery';
import { ContextMenuComponent, ContextMenuModel } from './context-menu';
import { SelectComponent, SelectInputModel } from './controls/select';
import { PopoverView } from './overlay';
import { ConfirmModalView } from './popup';
import { TooltipComponent, TooltipModel } from './tooltip';
import { BaseView } from './view';

const TITLES = Array.from({ length: 12 }, (_, index) => `Entry ${index + 1}`);

/**
 * Puts a component inside a plain view, so that closing the sample also has to take down the
 * subview registered for it.
 */
function viewWithIsland() {
  const view = Object.assign(new BaseView(), { onShow() {} });
  view.addComponentSubview('content', { component: () => <p>Content</p>, container: view.el });
  return view;
}

/** One of each floating kind, opened and placed: what the leak test and the benchmark go through. */
export const floatingSamples: Record<string, (anchor: HTMLElement) => { remove(): unknown }> = {
  popup: () =>
    new ConfirmModalView({
      title: 'Delete the chat?',
      isAlert: true,
      submits: [{ title: 'Delete' }],
      subview: { template: viewWithIsland() },
    }).open(),

  menu(anchor) {
    const model = new ContextMenuModel({
      items: TITLES.map((title) => ({ option: title, title })),
      $targetEl: $(anchor),
      subviewPosition: 'top',
      subview: { component: () => <p>Reactions</p> },
    });
    const menu = new ContextMenuComponent({ model }).open();
    // Drawing happens before the opener returns, so its cost falls within the time that the
    // benchmark takes.
    menu.renderOverlay();
    return menu;
  },

  'select list'(anchor) {
    const model = new SelectInputModel({ items: TITLES, isNeedPreview: false, keyElem: anchor });
    const select = new SelectComponent({ model });
    select.showOverlay();
    return select;
  },

  popover(anchor) {
    const popover = new PopoverView({ subview: viewWithIsland() });
    // The popover goes into the page before it is shown. This needs an element `#popover-wrapper`;
    // without one, jQuery would append nothing.
    $('#popover-wrapper').append(popover.render().el);
    popover.show(anchor);
    return popover;
  },

  tooltip(anchor) {
    const tooltip = new TooltipComponent({ model: new TooltipModel({ text: 'Copied', $targetEl: $(anchor) }) }).open();
    tooltip.renderOverlay();
    return tooltip;
  },
};
