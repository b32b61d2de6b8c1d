/*
 * Shows a scrolling list of people together with a note for loading, failure or an empty list.
 * `show` stores the array it is given, and the row window reads it through `order` when it needs
 * rows. When the end comes into sight the window calls back, and `askForMore` passes the wish on
 * to the owner, who brings new people or a new state through `show`.
 */
import { type Row, RowWindow } from '../../components/row-window';
import { BaseView, redrawEachDay, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import type { PersonModel } from '../../records/users';
import { groupTexts } from '../groupTexts';
import template from './PeopleListView.hbs';
import noteTemplate from './peopleNote.hbs';
import './rows.css';

/** As ".person-row" has it. */
const ROW_HEIGHT_PX = 56;

interface Options<Person> {
  createRow(person: Person): Row;
  /** The end of the list is in sight, or the user asks for another try. */
  onMoreWanted?(): void;
}

interface ListState {
  isLoading?: boolean;
  isSearch?: boolean;
  hasFailed?: boolean;
}

/** Scrolls by itself, so it needs a bounded height. Only the rows near the view are in the page. */
@View({ className: 'people-list', attributes: { tabindex: '-1' } })
export class PeopleListView<Person = PersonModel> extends BaseView<undefined, Options<Person>> {
  declare private people: readonly Person[];
  declare private hasFailed: boolean;
  declare private rows: RowWindow<Person>;

  initialize(): void {
    // Has to be set before the window is built, as `order` reads it.
    this.people = [];
    this.$el.html(template());
    // Reads the field anew at each call, so `show` can put another array in place without building
    // the window again.
    const people = () => this.people;
    const order = {
      get length() {
        return people().length;
      },
      slice: (start: number, end: number) => people().slice(start, end),
      indexOf: (person: Person) => people().indexOf(person),
    };
    const list = this.$('.js-people')[0] as HTMLElement;
    // After a failure, scrolling to the end asks for nothing, or a failing request could repeat
    // itself endlessly. The retry button calls `askForMore` directly and so gets past this.
    const onEndInSight = () => this.hasFailed || this.askForMore();
    this.rows = new RowWindow(this.el, list, order, this.options.createRow, onEndInSight, ROW_HEIGHT_PX);
    redrawEachDay(this, () => this.rows.renderRows());
  }

  get isEndInSight(): boolean {
    return this.rows.isEndInSight;
  }

  /** Whoever was listed before keeps the row. */
  show(people: readonly Person[], { isLoading = false, isSearch, hasFailed = false }: ListState = {}): void {
    this.people = people;
    // Set before the update, so that an end found in sight meanwhile is judged by the new state.
    this.hasFailed = hasFailed;
    this.rows.update();

    const { t } = groupTexts();
    const emptyText = isSearch ? localizationManager.get('nothing') : t('no-people');
    // Failure wins over loading. The note stays visible for an empty list: with no people and
    // `isSearch` it says that nothing was found.
    const note = hasFailed ? { text: t('list-failed'), retryLabel: t('retry') } : { isLoading, text: emptyText };
    this.$('.js-people-note')
      .html(noteTemplate(note))
      .attr('aria-busy', String(isLoading))
      .prop('hidden', !isLoading && !hasFailed && people.length > 0);
  }

  bringIntoSight(index: number): void {
    this.rows.bringIntoSight(index);
  }

  @Event('click .js-people-retry')
  askForMore(): void {
    this.options.onMoreWanted?.();
  }

  remove(options?: unknown): this {
    // The window is held in a plain field, not as a subview, so it is removed by hand.
    this.rows.remove();
    return super.remove(options);
  }
}
