import defaultAvatar from '../../../../assets/images/default-avatar.svg';
import everybodyAvatar from '../../../../assets/images/mention_all.svg';
import { BaseView, View } from '../../components/view';
import { config, ENDPOINT_CONFIG } from '../../core/config';
import { ALL_USERS_MENTION } from '../../core/consts';
import { Event } from '../../core/mvc';
import { composerText } from '../composerTexts';
import type { MentionOption } from './mentionOptions';
import itemTemplate from './mentionUsersItem.hbs';
import './MentionUsersComponent.css';

const PAGE_SIZE = 20;
const ACTIVE = 'users-list__item_hover';

interface Options {
  people: MentionOption[];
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
  private activeIndex = 0;
  private readonly observer = new IntersectionObserver((entries) => this.onIntersection(entries), { threshold: 0.5 });

  render(): this {
    this.$el.attr({ role: 'listbox', 'aria-label': composerText('mentions') });
    this.el.addEventListener('error', showDefaultAvatar, true);
    this.renderItems();
    this.updateActiveTarget(0);
    return this;
  }

  moveActiveRow(step: number): void {
    const count = this.el.childElementCount;
    this.updateActiveTarget((this.activeIndex + step + count) % count);
    this.el.children[this.activeIndex]?.scrollIntoView({ block: 'nearest' });
  }

  chooseActiveRow(): void {
    const person = this.options.people[this.activeIndex];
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
    if (entries.some(({ isIntersecting }) => isIntersecting)) this.renderItems();
  }

  private renderItems(): void {
    const start = this.el.childElementCount;
    const page = this.options.people.slice(start, start + PAGE_SIZE);
    const rows = page.map((person) => itemTemplate({ ...person, picture: pictureOf(person) }));
    this.el.insertAdjacentHTML('beforeend', rows.join(''));
    this.observer.disconnect();
    // The last row too: a jump to the end passes the middle one by.
    for (const row of [start + PAGE_SIZE / 2, start + PAGE_SIZE - 1].map((index) => this.el.children[index])) {
      if (row) this.observer.observe(row);
    }
  }

  private updateActiveTarget(index: number): void {
    this.activeIndex = index;
    this.$(`.${ACTIVE}`).removeClass(ACTIVE).removeAttr('aria-selected');
    const $row = this.$el.children().eq(index).addClass(ACTIVE).attr('aria-selected', 'true');
    this.options.field.setAttribute('aria-activedescendant', $row.attr('id') ?? '');
  }
}
