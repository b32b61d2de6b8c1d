import { takeFocus } from '../../components/focus';
import { BaseView } from '../../components/view';
import type { RequestHandle } from '../../connection/rest';
import { LOCK_STATE, LocalStorageSignInError } from '../../core/consts';
import { Event } from '../../core/mvc';
import { localStorageManager } from '../../core/storage';
import { showLine } from '../frame';
import { afterSignIn, type LinkData } from './afterSignIn';
import type { GeneralAuthState } from './GeneralAuthState';

interface AuthFormOptions {
  generalAuthState: GeneralAuthState;
  linkData: LinkData;
}

export const AUTH_FORM = { tagName: 'form', className: 'auth__form auth-form', attributes: { novalidate: '' } };

/**
 * What the two sign-in forms share. The submit button is drawn from the form's state in one place,
 * so no keystroke can enable it while a request runs or the attempt lock holds.
 */
export abstract class AuthFormView extends BaseView<undefined, AuthFormOptions> {
  /** The time left of the attempt lock, while it holds. */
  declare protected lockTimer?: string;
  /** Whether a sign-in is on its way to the server. */
  declare isBusy?: boolean;
  declare private request?: RequestHandle;
  declare private isRemoved?: boolean;
  declare private nextTurn?: number;

  protected abstract isValid(): boolean;
  protected abstract getButtonLabel(): string;
  protected abstract submit(): void;

  protected get isBtnLock(): boolean {
    return this.lockTimer !== undefined;
  }

  protected get canSubmit(): boolean {
    return this.$('#btn-login').is(':enabled');
  }

  handleLockAuthorization(state: number, timer?: string): void {
    this.lockTimer = state === LOCK_STATE.LOCK ? timer : undefined;
    this.checkValidityBtn();
  }

  @Event('submit')
  handleAuthentication(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    if (this.canSubmit) this.submit();
  }

  /** The router left it when a corporate sign-in failed. */
  showCorporateError(): void {
    const text = localStorageManager.get(LocalStorageSignInError);
    if (!text) return;
    this.showErrorMessage(text);
    localStorageManager.del(LocalStorageSignInError);
  }

  /** On the press: the release of an Enter that closed the screen before would arrive here as well. */
  @Event('keydown .auth-field')
  handlePressedEnterKey(event: JQuery.KeyDownEvent): void {
    if (event.key !== 'Enter' || event.originalEvent?.isComposing) return;
    event.preventDefault();
    if (event.originalEvent?.repeat) return;
    if (this.canSubmit) this.submit();
    else this.setFocusOnInput(event.currentTarget);
  }

  remove(options?: unknown): this {
    this.isRemoved = true;
    this.request?.abort();
    clearTimeout(this.nextTurn);
    return super.remove(options);
  }

  protected checkValidityBtn(): void {
    const isBlocked = !this.isValid() || this.isBtnLock;
    const isBusy = Boolean(this.isBusy);
    const $button = this.$('#btn-login')
      .toggleClass('button--disabled auth-enter--disabled', isBlocked || isBusy)
      .toggleClass('disabled', isBusy)
      .attr('aria-busy', String(isBusy))
      .prop('disabled', isBlocked || isBusy);
    showLine($button, this.getButtonLabel());
  }

  protected get isRequestRunning(): boolean {
    return this.request?.hasEnded === false;
  }

  /** An answer that comes after the form has gone changes nothing. */
  protected send<Data, Failure>(
    start: (success: (data: Data) => void, error: (failure: Failure) => void) => RequestHandle,
    success: (data: Data) => void,
    error: (failure: Failure) => void,
  ): void {
    this.request = start(
      (data) => this.isRemoved || success(data),
      (failure) => this.isRemoved || error(failure),
    );
  }

  protected beginAttempt(): void {
    this.setBusy(true);
    this.hideErrorMessage();
  }

  protected failAttempt(text: string): void {
    this.setBusy(false);
    this.showErrorMessage(text);
    // A clicked button lost the focus when it was disabled.
    if (this.focusedField.length === 0) takeFocus(this.shownFields().at(-1), { from: this.el });
    this.options.generalAuthState.countFailedAttempt();
  }

  protected finishSignIn(hasChats?: boolean): void {
    if (afterSignIn(this.options.linkData, hasChats) && !this.isRemoved) this.setBusy(false);
  }

  protected showErrorMessage(text?: string): void {
    showLine(this.$('#auth-form-general-error'), text);
  }

  protected hideErrorMessage(): void {
    this.showErrorMessage();
    this.markField(this.$('.auth-field'), false);
  }

  protected markField($field: JQuery, isWrong: boolean): void {
    $field.toggleClass('main-field--error', isWrong).attr('aria-invalid', String(isWrong));
  }

  protected readField(selector: string): string {
    return String(this.$(selector).val() ?? '').trim();
  }

  /** None or one. It keeps the cursor also while the user is in another window, where ":focus" says otherwise. */
  protected get focusedField(): JQuery {
    return this.$('.auth-field').filter((_index, field) => field === document.activeElement);
  }

  /** The field after `current`; the first one after the last, or without a current one. */
  protected setFocusOnInput(current?: HTMLElement): void {
    const fields = this.shownFields();
    const next = current && fields[fields.indexOf(current) + 1];
    takeFocus(next ?? fields[0], { from: document.body });
  }

  /** A form that has just been rendered is not in the document yet. */
  protected whenInPlace(work: () => void): void {
    clearTimeout(this.nextTurn);
    this.nextTurn = window.setTimeout(work);
  }

  private setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
    this.checkValidityBtn();
  }

  private shownFields(): HTMLElement[] {
    return this.$('.auth-field')
      .get()
      .filter((field) => !field.closest('[hidden]'));
  }
}
