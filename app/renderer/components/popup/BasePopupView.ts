import type Backbone from 'backbone';
import $ from 'jquery';
import { result } from 'underscore';
import { attention } from '../../core/attention';
import { isEscapeOfText, opensByItself, openTrap, trapFocus, whenShown } from '../focus';
import { BaseView, type CompiledTemplate, claimKey } from '../view';
import { followWriting } from './followWriting';
import { mayLoseInput } from './mayLoseInput';
import './popup.css';

export type PopupEvent = Event | JQuery.TriggeredEvent;

const BACKDROP_CLASS = 'popup-layout';
const HAS_OWN_ENTER = 'button, a[href], [role="button"], summary';

/**
 * A popup whose element has the class "popup-layout" is modal: it holds the focus, and it cancels on Escape
 * and on its own backdrop. Subclasses give `className`, `escapeEvent` and the like to `@View`.
 */
export class BasePopupView<
  TModel extends Backbone.Model | undefined = Backbone.Model,
  Options = unknown,
> extends BaseView<TModel, Options> {
  declare template?: CompiledTemplate;
  declare escapeEvent?: string;
  declare enterSubmittedEvent?: string;
  declare isCloseAfterSubmit: boolean;
  declare isPopupModal: boolean;
  /** It has come by itself: the user goes on with the page, and only its buttons and Escape answer it. */
  declare isAside: boolean;

  declare private pressedElement: EventTarget | null;
  declare private releases: (() => void)[];
  declare private holdsText?: () => boolean;

  beforeCancel?(event?: PopupEvent): unknown;
  cancel?(event?: PopupEvent): unknown;
  /** Exactly `false` keeps the popup from submitting. */
  beforeSubmit?(event?: PopupEvent): unknown;
  submit?(event?: PopupEvent): unknown;

  preinitialize(options?: Backbone.ViewOptions<TModel>): void {
    super.preinitialize(options);
    this.subviews = [];
    this.releases = [];
    this.isCloseAfterSubmit ??= true;
  }

  initialize(_options?: Backbone.ViewOptions<TModel>): void {
    this.isPopupModal = this.$el.hasClass(BACKDROP_CLASS);
    if (!this.isPopupModal) return;
    this.isAside ??= opensByItself();
    if (this.isAside) {
      this.standAside();
      return;
    }

    this.$el.attr({ role: 'dialog', 'aria-modal': 'true' });
    this.releases.push(
      this.followInput(),
      trapFocus(this.el),
      whenShown(this.el, () => this.nameAfterTitle()),
    );
    if (this.escapeEvent) {
      this.holdKey('escape', this.escapeEvent, (event) => this.putAway(event));
    }
    if (this.enterSubmittedEvent) {
      this.holdKey('enter', this.enterSubmittedEvent, (event) => this.handleEnterSubmit(event));
    }
    this.listenTo(attention.events, 'uncover', () => this.makesWay() && this.handleCancel());
  }

  handleMouseDown({ target }: MouseEvent): void {
    this.pressedElement = target;
  }

  /** Press and release must both hit the backdrop: a text selection dragged out of the popup doesn't cancel it. */
  handleMouseUp(event: MouseEvent): void {
    const wasPressed = this.isOwnBackdrop(this.pressedElement);
    this.pressedElement = null;
    if (!wasPressed || !this.isOwnBackdrop(event.target)) return;
    this.putAway(event);
  }

  handleCancel(event?: PopupEvent): void {
    event?.preventDefault();
    this.runHook(this.beforeCancel, event);
    this.runHook(this.cancel, event);
    this.remove();
  }

  /** Of a popup that has come by itself. */
  protected handleEscape(event: KeyboardEvent): void {
    this.putAway(event);
  }

  handleEnterSubmit(event?: PopupEvent): void {
    event?.preventDefault();
    this.handleSubmit(event);
  }

  handleSubmit(event?: PopupEvent): void {
    event?.preventDefault();
    if (this.runHook(this.beforeSubmit, event) === false) return;
    this.runHook(this.submit, event);
    if (this.isCloseAfterSubmit) this.remove();
  }

  serializeData(): object {
    return { ...this.model?.toJSON(), ...(this.collection && { items: this.collection.toJSON() }) };
  }

  render(): this {
    const $wrapper = $('<div>')
      .addClass(BACKDROP_CLASS)
      .addClass(result(this, 'className') ?? '')
      .html(this.template?.(this.serializeData()) ?? '');
    this.$el.empty().append($wrapper);
    return this;
  }

  /** Renders the popup into the page's container for modals. */
  open(): this {
    $('#main-modal').append(this.render().el);
    return this;
  }

  remove(options?: unknown): this {
    for (const release of this.releases.splice(0)) release();
    return super.remove(options);
  }

  /** For a chat that the user has asked for. What only shows something does, but nothing that the user has entered may go. */
  protected makesWay(): boolean {
    return false;
  }

  /** Something would be lost if it closed now. */
  protected get hasInput(): boolean {
    return this.holdsText?.() === true;
  }

  protected nameAfterTitle(): void {
    const title = this.$('.popup__title, .popup-title, .popup__message').not(':empty').first().text().trim();
    const subject = this.$('.popup__subtitle').first().text().trim();
    if (title) this.$el.attr('aria-label', `${title} ${subject}`.trim());
  }

  /** Escape and a press beside are easily meant for something else; a button is not. */
  private putAway(event: PopupEvent): void {
    event.preventDefault();
    if (!this.hasInput) this.handleCancel(event);
    else void mayLoseInput(this).then((mayGo) => mayGo && this.handleCancel());
  }

  private standAside(): void {
    this.$el.attr({ role: 'dialog', 'data-aside': '' });
    const controller = new AbortController();
    const handleKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.isComposing || isEscapeOfText()) return;
      // A menu, or a dialog that has opened since, is the user's.
      if (openTrap()?.compareDocumentPosition(this.el) === Node.DOCUMENT_POSITION_PRECEDING) return;
      event.stopImmediatePropagation();
      this.handleEscape(event);
    };
    document.addEventListener('keydown', handleKey, { signal: controller.signal, capture: true });
    this.releases.push(
      () => controller.abort(),
      whenShown(this.el, () => this.nameAfterTitle()),
    );
  }

  /** For as long as it is open: what lies beneath must not act on the second press. */
  private holdKey(key: 'escape' | 'enter', name: string, onPress: (event: PopupEvent) => void): void {
    const claim = claimKey(key, name, (event) => {
      claim.renew();
      onPress(event);
    });
    this.releases.push(claim.release);
  }

  private followInput(): () => void {
    const controller = new AbortController();
    const { signal } = controller;
    document.addEventListener('mousedown', (event) => this.handleMouseDown(event), { signal });
    document.addEventListener('mouseup', (event) => this.handleMouseUp(event), { signal });
    this.el.addEventListener('keydown', (event) => this.keepOwnKeys(event), { signal });
    this.holdsText = followWriting(this.el, signal);
    return () => controller.abort();
  }

  /** Enter on Cancel presses Cancel, and a key that the popup has no use for does nothing to what lies beneath. */
  private keepOwnKeys(event: KeyboardEvent): void {
    const isOwnEnter = !this.enterSubmittedEvent || (event.target as Element).closest(HAS_OWN_ENTER);
    const isOwn = event.key === 'Enter' ? isOwnEnter : event.key === 'Escape' && !this.escapeEvent;
    if (isOwn) event.stopPropagation();
  }

  private isOwnBackdrop(target: EventTarget | null): boolean {
    return (
      target instanceof Element && target.className === BACKDROP_CLASS && target.closest('[aria-modal]') === this.el
    );
  }

  private runHook(hook: unknown, event?: PopupEvent): unknown {
    return typeof hook === 'function' ? hook.call(this, event) : undefined;
  }
}
