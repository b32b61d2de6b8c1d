import { takeFocus } from '../../components/focus';
import { BasePopupView, type PopupEvent } from '../../components/popup';
import { View } from '../../components/view';
import { normalizeHref, safeHref } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { composerText } from '../composerTexts';
import template from './SmartLinkModalView.hbs';
import './SmartLinkModalView.css';

interface SmartLink {
  text: string;
  url: string;
}

/** Asks for a link's text and address. It stays open until the address is one that may be opened. */
@View({ className: 'popup-layout', escapeEvent: 'smartLinkModal' })
export class SmartLinkModalView extends BasePopupView<undefined, SmartLink & { onSubmit(link: SmartLink): void }> {
  render(): this {
    this.$el.html(template(this.options));
    return this;
  }

  @Event('click .js-cancel-btn')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  @Event('submit form')
  handleSubmit(event?: PopupEvent): void {
    event?.preventDefault();
    const typed = String(this.$('.js-link-url').val()).trim();
    const url = /\s/.test(typed) ? null : safeHref(normalizeHref(typed));
    if (!url) {
      this.showError(composerText('bad-address'));
      return;
    }
    const text = String(this.$('.js-link-text').val());
    // First, so that the focus is back in the field when the link gets there.
    this.remove();
    this.options.onSubmit({ text: text.trim() ? text : typed, url });
  }

  @Event('input .js-link-url')
  hideError(): void {
    this.showError('');
  }

  private showError(message: string): void {
    this.$('.js-link-error').text(message);
    const $url = this.$('.js-link-url').toggleClass('main-field--error', Boolean(message));
    takeFocus($url.attr('aria-invalid', String(Boolean(message)))[0]);
  }
}
