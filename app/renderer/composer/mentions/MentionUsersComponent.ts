import $ from 'jquery';
import defaultAvatar from '../../../../assets/images/default-avatar.svg';
import everybodyAvatar from '../../../../assets/images/mention_all.svg';
import { BaseView, View } from '../../components/view';
import { config, ENDPOINT_CONFIG } from '../../core/config';
import { ALL_USERS_MENTION, USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { composerText } from '../composerTexts';
import type { MentionOption } from './mentionOptions';
import itemTemplate from './mentionUsersItem.hbs';
import './MentionUsersComponent.css';

const PAGE_SIZE = 20;
const ACTIVE = 'users-list__item_hover';

interface Options {
  /** Keeps the focus, and names the active row to screen readers. */
  field: HTMLElement;
  selected(person: MentionOption): void;
}

function pictureOf({ _id, avatar }: MentionOption): string {
  if (_id === ALL_USERS_MENTION._id) return everybodyAvatar;
  const name = avatar?.thumbnail?.nameOnServer;
  return name ? `${config.APIEndpoint}${ENDPOINT_CONFIG.USER_AVATAR}${encodeURIComponent(name)}` : defaultAvatar;
}

function showDefaultAvatar({ target }: globalThis.Event): void {
  if (target instanceof HTMLImageElement) target.src = defaultAvatar;
}

/** The people who fit the typed letters, a page at a time. One row is always the active one. */
@View({ tagName: 'ul', className: 'dialog-keyboard__user-list-wrapper mention-list' })
export class MentionUsersComponent extends BaseView<undefined, Options> {
  private people: MentionOption[] = [];
  private readonly rows = new Map<unknown, Element>();
  private activeIndex = 0;
  private $activeRow = $();
  private isScrolled = false;
  private readonly observer = new IntersectionObserver((entries) => this.onIntersection(entries), { threshold: 0.5 });

  render(): this {
    this.$el.attr({ role: 'listbox', 'aria-label': composerText('mentions') });
    this.el.addEventListener('error', showDefaultAvatar, true);
    return this;
  }

  /** `keepsMark`: the same person stays the active one, and the list where it was scrolled to. */
  show(people: MentionOption[], keepsMark = false): void {
    const marked = this.people[this.activeIndex]?._id;
    // Everybody led the list only for want of people, and whoever fits has come now.
    const isStopgap = this.activeIndex === 0 && marked === ALL_USERS_MENTION._id;
    const index = keepsMark && !isStopgap ? Math.max(people.map(({ _id }) => _id).indexOf(marked), 0) : 0;
    if (this.isScrolled && !keepsMark) this.el.scrollTop = 0;
    this.people = people;
    this.renderItems(Math.max(PAGE_SIZE, index + 1, keepsMark ? this.el.childElementCount : 0));
    this.updateActiveTarget(index);
  }

  /** Noted, because asking the element would lay the page out in the middle of a key. */
  @Event('scroll')
  noteScroll(): void {
    this.isScrolled = this.el.scrollTop > 0;
  }

  moveActiveRow(step: number): void {
    const count = this.el.childElementCount;
    this.updateActiveTarget((this.activeIndex + step + count) % count);
    this.el.children[this.activeIndex]?.scrollIntoView({ block: 'nearest' });
  }

  chooseActiveRow(): void {
    const person = this.people[this.activeIndex];
    if (person) this.options.selected(person);
  }

  @Event('mousedown')
  keepFocusInField(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
  }

  /** Not "mouseenter": rows that scroll under a resting pointer would take the mark from the arrow keys. */
  @Event('mousemove .js-select-item')
  onHoverItem(event: JQuery.TriggeredEvent): void {
    this.updateActiveTarget(this.$el.children().index(event.currentTarget));
  }

  @Event('click .js-select-item')
  onSelectedItem(event: JQuery.TriggeredEvent): void {
    event.stopPropagation();
    this.onHoverItem(event);
    this.chooseActiveRow();
  }

  remove(): this {
    this.observer.disconnect();
    this.options.field.removeAttribute('aria-activedescendant');
    return super.remove();
  }

  private onIntersection(entries: IntersectionObserverEntry[]): void {
    if (entries.some(({ isIntersecting }) => isIntersecting)) this.renderItems(this.el.childElementCount + PAGE_SIZE);
  }

  /** Rows that stay are left alone. Measured: drawing all twenty anew at each key took more than a frame. */
  private renderItems(count: number): void {
    const rows = this.people.slice(0, count).map((person) => this.rowOf(person));
    for (const row of [...this.el.children]) if (!rows.includes(row)) row.remove();
    for (const [index, row] of rows.entries()) {
      if (this.el.children[index] !== row) this.el.insertBefore(row, this.el.children[index] ?? null);
    }
    this.observer.disconnect();
    // The last row too: a jump to the end passes the middle one by.
    for (const row of [rows[count - PAGE_SIZE / 2], rows[count - 1]]) if (row) this.observer.observe(row);
  }

  private rowOf(person: MentionOption): Element {
    const note = person.type === USER_TYPES.EXTERNAL ? localizationManager.get('user-external') : person.userid;
    const markup = () => itemTemplate({ ...person, note, picture: pictureOf(person) });
    const row = this.rows.get(person._id) ?? ($(markup())[0] as Element);
    this.rows.set(person._id, row);
    return row;
  }

  private updateActiveTarget(index: number): void {
    this.activeIndex = index;
    this.$activeRow.removeClass(ACTIVE).removeAttr('aria-selected');
    this.$activeRow = this.$el.children().eq(index).addClass(ACTIVE).attr('aria-selected', 'true');
    this.options.field.setAttribute('aria-activedescendant', this.$activeRow.attr('id') ?? '');
  }
}
