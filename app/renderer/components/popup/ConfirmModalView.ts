/*
 * Shows a question, a notice or a small form, and hands the outcome to the callbacks in its
 * options. The base class holds the keys, the focus and the backdrop; its submit and cancel steps
 * call the hooks that `initialize` copies from the options. Rendering builds the markup first,
 * then fits the width, starts the timer of an alert and puts the guest content inside. Submitting,
 * cancelling and the timer lead to `remove`, which stops the timer and calls `closed`.
 */
import type { DialogChanges, DialogOptions } from '../../core/alerts';
import { Event } from '../../core/mvc';
import { takeFocus } from '../focus';
import { controlText, View } from '../view';
import { BasePopupView, type PopupEvent } from './BasePopupView';
import template from './ConfirmModalView.hbs';
import { setButtonDisabled } from './setButtonDisabled';

/**
 * Also stands in for a duration of 0, so 0 doesn't mean "close at once".
 */
const DEFAULT_ALERT_MS = 5000;
const DEFAULT_MAX_WIDTH_PX = 530;

export interface ConfirmModalOptions extends DialogOptions {
  isAside?: boolean;
}
export type ConfirmModalChanges = DialogChanges;

/** A confirmation with its buttons, or an alert that closes by itself. All its texts are shown as plain text. */
@View({ className: 'popup-layout', escapeEvent: 'confirmModal', enterSubmittedEvent: 'confirmModal' })
export class ConfirmModalView extends BasePopupView<undefined, ConfirmModalOptions> {
  declare private alertTimer?: number;

  initialize(): void {
    // Must be set before the base initializes: that fills in `isAside` only if it is still unset,
    // and at once decides by it whether to hold the focus and the keys.
    this.isAside = this.options.isAside === true;
    super.initialize();
    const { beforeSubmit, beforeCancel, cancel, isCloseAfterSubmit = true } = this.options;
    // A hook left out becomes undefined, which the base skips. `submit` isn't copied, because here
    // it runs the action of a button.
    Object.assign(this, { beforeSubmit, beforeCancel, cancel, isCloseAfterSubmit });
    this.subviews = [];
    const content = this.options.subview?.template;
    // A plain element has no `on`, so only a guest that raises events can switch the buttons by
    // "ready".
    if (content && 'on' in content) {
      this.listenTo(content, 'ready', (isReady: boolean) => this.handleBtnDisabled(!isReady));
    }
  }

  serializeData(): object {
    // The id is the position in the list, and `submit` finds the action by position too.
    const submits = (this.options.submits ?? []).map(({ title, isBtnDisabled, isDanger }, index) => ({
      title,
      isDanger,
      id: String(index),
      isBtnDisabled: isBtnDisabled === true,
    }));
    return { ...this.options, submits, moreInfoLabel: controlText('moreInfo') };
  }

  /**
   * An empty text leaves the old one standing, except for `infoMessage`: naming it with no value
   * clears it and hides its container. Labels go to the buttons by position, so `submits:
   * ['Retry']` renames the first and leaves the second.
   */
  handleChangeData(changes: ConfirmModalChanges): void {
    const { title, subtitle, message, cancelBtn, submits, infoMessage } = changes;
    const $submits = this.$('.js-submit-btn');
    if (title) this.$own('.popup__title').text(title);
    if (subtitle) this.$own('.popup__subtitle').text(subtitle);
    if (message) this.$own('.popup__message').text(message);
    if (cancelBtn) this.$own('.js-cancel-btn').text(cancelBtn);
    for (const [index, label] of submits?.entries() ?? []) $submits.eq(index).text(label);
    if ('isSubmitsHidden' in changes) $submits.prop('hidden', Boolean(changes.isSubmitsHidden));
    if ('infoMessage' in changes) {
      this.$('.js-info-message').text(infoMessage ?? '');
      this.$('.js-more-info-container').prop('hidden', !infoMessage);
    }
    // The accessible name is a copy of the title and subtitle, so it has to be made again after
    // they change.
    this.nameAfterTitle();
  }

  @Event('click .js-more-info')
  handleShowMoreInfo(event: PopupEvent): void {
    event.preventDefault();
    this.$('.js-more-info').prop('hidden', true);
    this.$own('.main-text__text').prop('hidden', false);
    // The control just pressed is hidden by now and can't keep the focus.
    takeFocus(this.el);
  }

  /**
   * True disables, the reverse of what "ready" reports. It applies to all the submit buttons,
   * whatever each had at first.
   */
  handleBtnDisabled(state: boolean): void {
    setButtonDisabled(this.$('.js-submit-btn'), state);
  }

  /**
   * Passes no event on, so `beforeCancel` and `cancel` are called without one.
   */
  @Event('click .js-cancel-btn')
  handleCancel(): void {
    clearTimeout(this.alertTimer);
    super.handleCancel();
  }

  /** Nobody ends anything by a key that puts away what they haven't asked for. */
  protected handleEscape(event: KeyboardEvent): void {
    // Removing without cancelling skips the cancel hooks, but `closed` still runs.
    if (this.options.isCancelDanger) this.remove();
    else super.handleEscape(event);
  }

  /** Enter presses the first button. That of a notice closes it. */
  handleEnterSubmit(event?: PopupEvent): void {
    if (!this.options.submits?.length) {
      event?.preventDefault();
      this.handleCancel();
      return;
    }
    // With the first button disabled or hidden, Enter does nothing; it doesn't move on to the
    // second.
    const canSubmit = !this.$('.js-submit-btn').first().is(':disabled, [hidden]');
    if (canSubmit) super.handleEnterSubmit(event);
  }

  @Event('click .js-submit-btn')
  handleSubmit(event?: PopupEvent): void {
    super.handleSubmit(event);
  }

  /** Enter comes from the document, not from a button, and stands for the first one. */
  submit(event?: PopupEvent): void {
    const button = event?.currentTarget;
    // A click on the button with `data-submit="1"` gives index 1. A missing attribute gives 0, as
    // does a current target that is no element, such as the document.
    const index = button instanceof HTMLElement ? Number(button.dataset.submit ?? 0) : 0;
    this.options.submits?.[index]?.action?.();
  }

  setElemClasses(): void {
    this.$('.popup--confirmation').addClass(this.options.optionalClass ?? '');
  }

  setMaxModalWidth(): void {
    // With the default, a window 500 pixels wide allows 425, and one of 1000 allows 530 instead of
    // 850.
    this.$('.popup--confirmation').css('max-width', `min(85vw, ${this.options.maxWidth || DEFAULT_MAX_WIDTH_PX}px)`);
  }

  setCloseModalTimeout(): void {
    // Rendering again restarts the time instead of adding a second timer.
    clearTimeout(this.alertTimer);
    if (!this.options.isAlert) return;
    this.alertTimer = window.setTimeout(() => this.handleCancel(), this.options.duration || DEFAULT_ALERT_MS);
  }

  /**
   * An element goes in as it is. A view is rendered first and becomes the only subview; the
   * alignment and margin options apply to it alone.
   */
  renderSubviewTemplate(): void {
    const { template: content, alignContent, marginContent } = this.options.subview ?? {};
    const $container = this.$('.js-subview-container');
    if (content instanceof Element) {
      $container.append(content);
    } else if (content?.el) {
      content.render?.();
      $container.append(content.el).css({ 'align-items': alignContent || 'center', margin: marginContent || 0 });
      this.subviews = [content];
    }
  }

  render(): this {
    // Emptying would strip the guest of its DOM handlers.
    this.$('.js-subview-container').children().detach();
    // This makes new elements, so the steps below, which look them up, have to come after it.
    this.$el.html(template(this.serializeData()));
    this.setElemClasses();
    this.setMaxModalWidth();
    this.setCloseModalTimeout();
    this.renderSubviewTemplate();
    return this;
  }

  open(): this {
    super.open();
    // Runs once the dialog is in the page. The function it receives closes the dialog without the
    // cancel hooks.
    this.options.opened?.(() => this.remove());
    return this;
  }

  /**
   * `closed` comes last, when the base has already taken the popup down.
   */
  remove(options?: unknown): this {
    clearTimeout(this.alertTimer);
    super.remove(options);
    this.options.closed?.();
    return this;
  }

  /**
   * Lets the opener report input that the base can't see as written text; Escape and the backdrop
   * then ask before closing.
   */
  protected get hasInput(): boolean {
    return super.hasInput || this.options.hasInput?.() === true;
  }

  /** The view shown inside may use the same classes. */
  private $own(selector: string): JQuery {
    return this.$(selector).not('.js-subview-container *');
  }
}
