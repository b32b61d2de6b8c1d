/*
 * Shows a contact's name, phones and mails in a popup that gives way to calls. Mails become plain
 * rows in the template, while phones become subviews of their own, because a phone row changes
 * with the call state. A click on such a row ends in START_OUTGOING_CALL on the shared event bus,
 * and the popup closes itself on hearing it.
 */
import { BasePopupView, type PopupEvent } from '../../components/popup';
import { View } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import type { ContactCard } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { getCallManager } from '../../records/calls';
import { ContactDetailsPhoneView } from './ContactDetailsPhoneView';
import contactPopupTemplate from './contactPopupTemplate.hbs';
import { firstKindOf, MAIL_DESCRIPTIONS, PHONE_DESCRIPTIONS } from './kinds';
import { mailtoHref } from './mailtoHref';
import './ContactDetailsModalView.css';

export interface ContactDetailsOptions {
  vcard: Pick<ContactCard, 'fullName' | 'phones' | 'mails'>;
  close?(): void;
}

function describePhone(metaTypes: string[]): string {
  // The kind becomes part of the translation key: 'work' gives 'work-phone', and a phone with no
  // known type falls back to 'phone-number'.
  const kind = firstKindOf(metaTypes, PHONE_DESCRIPTIONS);
  return localizationManager.get(kind ? `${kind}-phone` : 'phone-number');
}

function describeMail(metaTypes: string[]): string {
  const kind = firstKindOf(metaTypes, MAIL_DESCRIPTIONS);
  return localizationManager.get(kind ? `${kind}-mail` : 'email');
}

/** All phones and mails of a shared contact. It makes way for a call. */
@View({ className: 'popup-layout', escapeEvent: 'contactDetailsModal' })
export class ContactDetailsModalView extends BasePopupView<undefined, ContactDetailsOptions> {
  initialize(): void {
    super.initialize();
    appStateManager.setCurrentContainer(true);
    this.listenTo(eventBus, APP_EVENTS.START_OUTGOING_CALL, () => this.remove());
    // An answered incoming call makes a conference active without START_OUTGOING_CALL, so the
    // popup has to listen here as well.
    this.listenTo(getCallManager().conferenceCollection, 'change:active', () => this.remove());
  }

  render(): this {
    const { fullName, phones, mails } = this.options.vcard;
    const mailRows = mails.map(({ email, metaTypes }) => ({
      email,
      href: mailtoHref(email),
      description: describeMail(metaTypes),
    }));
    // Rows of an earlier render have to go before their markup is replaced, or they would keep
    // listening for call changes.
    this.removeSubviews();
    this.$el.html(contactPopupTemplate({ fullName, mails: mailRows }));
    for (const { number, metaTypes } of phones) {
      const row = new ContactDetailsPhoneView({ item: { number, description: describePhone(metaTypes) } });
      // The row's own cid is the key, so a card that lists the same number twice still gets two
      // rows.
      this.registerSubview(row.cid, row);
      this.$('.popup__phone-wrapper').append(row.render().el);
    }
    return this;
  }

  @Event('click .js-cancel-btn')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  remove(): this {
    // The popup goes first, so the callback and whoever takes the focus find the page without it.
    super.remove();
    this.options.close?.();
    appStateManager.setCurrentContainer(false);
    eventBus.trigger(APP_EVENTS.FOCUS_TEXTAREA);
    return this;
  }
}
