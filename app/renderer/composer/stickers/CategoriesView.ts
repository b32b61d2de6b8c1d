/*
 * Draws a scrolling column of sections with a bar of tabs, and keeps the two in step both ways.
 * Show lays out empty sections, and an IntersectionObserver has fill draw the items of those
 * within 200 pixels of sight. A click on a tab selects first and scrolls after, while scrolling by
 * hand selects the section that has been reached. Show must run before anything is scrolled,
 * entered or redrawn, as these rely on its markup.
 */
import _ from 'underscore';
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { Event } from '../../core/mvc';
import template from './CategoriesView.hbs';
import type { Category } from './categories';
import itemsTemplate from './categoryItems.hbs';
import { scrollSideways } from './scrollSideways';

const SCROLL_DELAY_MS = 150;
const FOLLOW_DELAY_MS = 100;

interface CategoriesOptions {
  label: string;
  columns: number;
  onPick(value: string): void;
}

/** One tab of the panel: its sections and their bar. A section keeps its room, and is filled when it comes near. */
@View({ className: 'stickers__page' })
export class CategoriesView extends BaseView<undefined, CategoriesOptions> {
  declare selectedId?: string;
  declare private categories: Category[];
  declare private observer?: IntersectionObserver;
  declare private scrollTimer?: number;
  /**
   * Declared without emitting a field, so that a value set by initialize during the base
   * constructor is not reset to undefined.
   */
  declare private liveTabSwitch: (() => void) & _.Cancelable;

  initialize(): void {
    this.liveTabSwitch = _.debounce(() => this.selectScrolledTo(), FOLLOW_DELAY_MS);
  }

  show(categories: Category[]): void {
    const { label, columns } = this.options;
    this.categories = categories;
    this.el.style.setProperty('--columns', String(columns));
    this.el.innerHTML = template({ label, categories });
    this.content.addEventListener('scroll', this.liveTabSwitch);
    scrollSideways(this.$('.js-bar')[0] as HTMLElement);

    // The old observer watches sections that the new markup has replaced, so it is let go before
    // another is made.
    this.observer?.disconnect();
    this.observer = new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) if (isIntersecting) this.fill(target as HTMLElement);
      },
      { root: this.content, rootMargin: '200px' },
    );
    for (const category of categories) this.showCategory(category);
    const shown = categories.filter(({ items }) => items.length > 0);
    // The selected tab survives a redraw while its category still has items. Otherwise the first
    // one that has some is taken, or undefined if all are empty.
    this.select((shown.find(({ id }) => id === this.selectedId) ?? shown[0])?.id);
  }

  /** Draws one of the categories anew. */
  showCategory(category: Category): void {
    this.categories = this.categories.map((each) => (each.id === category.id ? category : each));
    const section = this.sectionOf(category.id);
    if (!section) return;
    section.hidden = category.items.length === 0;
    // The row count is set before any item is drawn, so that later sections have their places
    // early: 17 items in 8 columns take 3 rows.
    section.style.setProperty('--rows', String(Math.ceil(category.items.length / this.options.columns)));
    section.lastElementChild?.replaceChildren();
    // Observing an element twice does nothing, so it is dropped first. The fresh observation then
    // reports whether the emptied section is near and has to be filled again.
    this.observer?.unobserve(section);
    this.observer?.observe(section);
  }

  /** Later, because a panel that is just fading in cannot scroll yet. */
  scrollToSelected(): void {
    clearTimeout(this.scrollTimer);
    const id = this.selectedId;
    this.scrollTimer = window.setTimeout(() => {
      this.content.scrollTo({ top: this.sectionOf(id)?.offsetTop, behavior: 'smooth' });
    }, SCROLL_DELAY_MS);
  }

  enter(from?: Element): void {
    const section = this.sectionOf(this.selectedId);
    // The observer reports only later, so without this there might be no button to focus yet.
    if (section) this.fill(section);
    takeFocus(section?.querySelector('button'), { from, preventScroll: true });
  }

  @Event('click .js-category')
  openTab(event: JQuery.TriggeredEvent): void {
    const id = event.currentTarget.dataset.category;
    if (id === this.selectedId) return;
    this.select(id);
    this.scrollToSelected();
  }

  @Event('click .js-item')
  pick(event: JQuery.TriggeredEvent): void {
    this.options.onPick(event.currentTarget.dataset.value);
  }

  @Event('keydown .js-content')
  walkItems(event: JQuery.TriggeredEvent): void {
    const { columns } = this.options;
    // With 8 columns, ArrowDown on item 3 goes to 11, and ArrowUp from there back to 3. Other keys
    // give undefined and keep their usual effect.
    const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[event.key as string];
    if (!step) return;
    event.preventDefault();
    const items = this.$('.js-item').get();
    const position = items.indexOf(event.target);
    if (position < 0) this.enter();
    else takeFocus(items[position + step]);
  }

  remove(): this {
    clearTimeout(this.scrollTimer);
    this.liveTabSwitch.cancel();
    this.observer?.disconnect();
    return super.remove();
  }

  private get content(): HTMLElement {
    return this.el.firstElementChild as HTMLElement;
  }

  private sectionOf(id: string | undefined): HTMLElement | undefined {
    return this.$('section')
      .get()
      .find(({ dataset }) => dataset.category === id);
  }

  private fill(section: HTMLElement): void {
    const grid = section.lastElementChild as HTMLElement;
    const category = this.categories.find(({ id }) => id === section.dataset.category);
    // A filled grid is left alone; showCategory empties it when its items have to be drawn again.
    if (!grid.hasChildNodes()) grid.innerHTML = itemsTemplate({ items: category?.items });
  }

  private select(id: string | undefined): void {
    this.selectedId = id;
    for (const tab of this.$('.js-category')) {
      tab.classList.toggle('stickers-tab--selected', tab.dataset.category === id);
      tab.ariaCurrent = String(tab.dataset.category === id);
    }
  }

  private selectScrolledTo(): void {
    const { scrollTop, clientHeight } = this.content;
    // A hidden panel has no places to compare.
    if (clientHeight === 0) return;
    const sections = this.$('section:not([hidden])').get();
    // The last section that starts within the top quarter of the view, or above it, counts as
    // reached. Scrolled to 1000 with a height of 400, one at 1090 is selected and one at 1100 is
    // not.
    const passed = sections.findLast(({ offsetTop }) => offsetTop - scrollTop < clientHeight / 4);
    if (passed) this.select(passed.dataset.category);
  }
}
