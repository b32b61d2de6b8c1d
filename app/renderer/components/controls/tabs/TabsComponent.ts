/*
 * Draws a row of tabs and keeps the marked one in step with the model's `activeKey`. A click, or
 * Enter or Space on a focused tab, just writes `activeKey`; the change event then tells the owner
 * and moves the active class, `aria-selected` and the tab stop. Rendering runs that same step on
 * the tabs it has just drawn.
 */
import { TABS_FONT_SIZE } from '../../../core/consts';
import { injector } from '../../../core/injector';
import { Event, ListenToModel } from '../../../core/mvc';
import { moveFocusByKey } from '../../focus';
import { BaseView, View } from '../../view';
import template from './TabsComponent.hbs';
import type { TabIcon, TabItem, TabsModel } from './TabsModel';
import './TabsComponent.css';

const drawIcon = (icon?: TabIcon) =>
  icon ? injector.get('icon.registry').get(icon.name, icon.namespace, { ...icon }) : null;

/** The allowed tabs are fixed when it is built. The owner's `onSelect` also runs on every render. */
@View({ tagName: 'ul', className: 'component-ui__tabs tabs', attributes: { role: 'tablist' } })
export class TabsComponent extends BaseView<TabsModel> {
  declare private tabs: TabItem[];

  initialize(): void {
    // `isAllowed` is optional, and a tab that leaves it out is dropped like one that sets it to
    // false.
    this.tabs = this.model.items.filter((tab) => tab.isAllowed);
    this.listenTo(this.model, 'destroy', () => this.remove());
  }

  @Event('click .js-tab')
  handleTabClick(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    this.model.activeKey = event.currentTarget.dataset.tabKey;
  }

  @Event('keydown .js-tab')
  handleKey(event: JQuery.TriggeredEvent): void {
    // Arrow keys move the focus without selecting; the selection waits for Enter or Space.
    if (moveFocusByKey(event, this.$('.js-tab').get(), 'horizontal')) return;
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.stopPropagation();
    this.handleTabClick(event);
  }

  @ListenToModel('change:activeKey')
  selectActiveTab(): void {
    this.model.select(this.model.activeKey);
    const tabs = this.$('.js-tab').get();
    const activeTab = tabs.find((tab) => tab.dataset.tabKey === this.model.activeKey);
    for (const tab of tabs) {
      tab.classList.toggle('tabs__item--active', tab === activeTab);
      tab.ariaSelected = String(tab === activeTab);
      // When no tab has the active key, the first one takes the tab stop, so the keyboard can
      // still reach the row.
      tab.tabIndex = tab === (activeTab ?? tabs[0]) ? 0 : -1;
    }
  }

  changeTitle(key: string, title: string): void {
    // A key may hold quotes or brackets, so it is escaped for the selector. The title changes in
    // the page alone: `this.tabs` keeps the old one, which another render would draw again.
    this.$(`[data-tab-key="${CSS.escape(key)}"] .js-tab-title`).text(title);
  }

  handleRemove(): void {
    this.model.destroy();
  }

  render(): this {
    const tabs = this.tabs.map((tab) => ({
      ...tab,
      iconEl: drawIcon(tab.icon),
      iconActiveEl: drawIcon(tab.activeIcon),
    }));
    this.$el.html(template({ tabs }));
    this.selectActiveTab();
    for (const size of Object.values(TABS_FONT_SIZE)) {
      this.$el.toggleClass(`tabs--${size}`, size === this.model.get('fontSize'));
    }
    this.$el.toggleClass('tabs--underline', Boolean(this.model.get('withUnderline')));
    this.$el.toggleClass('tabs--hidden', tabs.length < 2);
    return this;
  }
}
