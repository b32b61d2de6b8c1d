/*
 * Draws one contact's row and asks for its chat to be opened on a click, Enter or space. A change
 * of its record redraws it. When the chat is opened through another record, no such change comes,
 * so the sidebar has its rows rendered again instead.
 */
import { BaseView, fill, View } from '../../components/view';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel } from '../../core/bus';
import { Event } from '../../core/mvc';
import type { ContactModel } from '../../records/chats';
import { contactRow } from '../rows/contactRow';
import { presenceLine } from '../rows/presenceLine';
import { contactItemTranslations } from './contactItemTranslations';

/** One colleague. It only draws its record, so a row built late looks like any other. */
@View({ tagName: 'li', className: 'contacts-list__item' })
export class ContactsListItemView extends BaseView<ContactModel> {
  initialize(): void {
    this.listenTo(this.model, 'change', this.render);
  }

  render(): this {
    const { t } = contactItemTranslations();
    // presenceLine picks the line and this view words it: 'online' is looked up as
    // 'online-contact-item'. A record without a user is treated as a user with no fields.
    const description = presenceLine(this.model.get('user') ?? {}, (line, values) => t(`${line}-contact-item`, values));
    // The chat may have been opened in another section, on another record.
    const isActive = Boolean(this.model.get('isActive')) || attention.isOpen(this.model.roomID);
    this.el.classList.toggle('contacts-list__item--active', isActive);
    this.el.ariaCurrent = isActive ? 'true' : null;
    fill(this.el, contactRow(this.model, { description }));
    return this;
  }

  @Event('click')
  openChat(): void {
    channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, this.model);
  }

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    // Space would otherwise scroll the list, and key handlers further out should not act on a key
    // already used here.
    event.preventDefault();
    event.stopPropagation();
    this.openChat();
  }

  @Event('contextmenu')
  suppressMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
  }
}
