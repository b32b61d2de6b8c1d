/*
 * Signs a guest in through an invitation link, in one step or two. The server version and the link
 * decide the mode: the data step either signs in directly or first asks for a mailed code, whose
 * success opens the code step. A submit on the data step copies the fields into the guest, and the
 * code request, a resend and the sign-in all use that copy, since the data fields are gone on the
 * code step. What is typed and the resend lock live in the shared auth state and so survive a
 * redraw. The remaining time is handed in from outside.
 */
import $ from 'jquery';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { View } from '../../components/view';
import { RESPONSE_CODES } from '../../connection/codes';
import { type RequestFailure, userApiService } from '../../connection/rest';
import { isSignInAnswer, loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import {
  CONSTRAINTS,
  EMAIL_REGEX,
  LOCK_STATE,
  LocalStorageLoginExternalUser,
  linkExpiredError,
  linkNotValidError,
  MIN_SERVER_VERSION,
} from '../../core/consts';
import { compareAvailabilityFeatures, getStripEmail } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { canKeyLinkRecord, localStorageManager } from '../../core/storage';
import { showLine } from '../frame';
import { guestTexts } from '../texts/guestSignInTranslations';
import { AUTH_FORM, AuthFormView } from './AuthFormView';
import codeTemplate from './confirmationCode.hbs';
import type { GuestData } from './GeneralAuthState';
import dataTemplate from './guestData.hbs';

/**
 * CODE is reached only from ONE_TIME_CODE, after a request for a code has succeeded.
 */
const GUEST_SIGN_IN_MODE = { DIRECT: 0, ONE_TIME_CODE: 1 } as const;
const GUEST_SIGN_IN_STEP = { DATA: 0, CODE: 1 } as const;

type Translate = ReturnType<typeof guestTexts>['t'];

/**
 * Codes from the server and link errors share one table. Whatever is not in it, a missing code
 * included, gets the general text in describeRefusal().
 */
const REFUSAL_TEXTS = new Map<unknown, Parameters<Translate>[0]>([
  [RESPONSE_CODES.SIGN_IN_USING_SYSTEM_USER_LOGIN, 'external-user-email-matches-internal-user-login-error'],
  [RESPONSE_CODES.TOO_MANY_ATTEMPTS, 'requests-has-been-exceeded-external-user'],
  [RESPONSE_CODES.SEND_TO_MAIL_LOCKED, 'requests-has-been-exceeded-external-user'],
  [RESPONSE_CODES.WRONG_ONE_TIME_PASSWORD, 'confirmation-code-incorrect-external-user'],
  // Another link has taken its place since the page opened.
  [linkNotValidError, 'link-outdated-external-user'],
  [linkExpiredError, 'link-outdated-external-user'],
]);

/** A guest enters through an invitation link: with a name, and with a mailed code where server and link ask for one. */
@View(AUTH_FORM)
export class ExternalUserSignInFormView extends AuthFormView {
  /**
   * These fields are only declared, which emits no code. A real field would be defined after the
   * base constructor and could wipe what initialize() had set.
   */
  declare private t: Translate;
  /**
   * Key of the remembered guest and part of the sign-in request; empty when the link data has no
   * url.
   */
  declare private linkId: string;
  declare private mode: number;
  declare private step: number;
  declare private isEmailAccessAvailable: boolean;
  declare private isReceiveEmailNotification: boolean;
  /** What the last submit took from the fields. */
  declare private guest: { email: string; name: string };
  /**
   * Ready-made text for the countdown, undefined while no wait runs. Whether resending is locked
   * is read from the shared state, not from here.
   */
  declare private resendTimer?: string;

  initialize(): void {
    this.t = guestTexts().t;
    this.linkId = this.options.linkData.url ?? '';
    this.chooseMode();
    this.step = GUEST_SIGN_IN_STEP.DATA;
    this.guest = { email: '', name: '' };
  }

  render(): this {
    this.removeSubviews();
    // Goes with the checkbox, which is drawn unticked each time.
    this.isReceiveEmailNotification = false;
    if (this.needsCode) eventBus.trigger(APP_EVENTS.TOGGLE_AUTH_TABS, !this.isCodeStep);
    this.$el.html((this.isCodeStep ? codeTemplate : dataTemplate)(this.prepareData()));
    if (this.isEmailOptional) this.renderCheckbox();
    if (this.isCodeStep) this.setResendLocked(true);
    // Comes last because it also redraws the submit button, which needs the new markup and the
    // lock set above.
    this.renderResendTimer();
    this.whenInPlace(() => this.focusedField.length > 0 || this.setFocusOnInput());
    return this;
  }

  /** The server has told its version only now. What is typed stays, and so does the cursor. */
  takeVersion(): void {
    // An address that is there already goes along, as with older servers.
    if (!this.options.linkData.link?.useOneTimePassword && this.readField('#tb-required-email')) return;
    this.chooseMode();
    // With a code the required field already drawn goes on serving; only an optional address needs
    // other markup.
    if (this.isEmailOptional) this.makeEmailOptional();
    this.checkValidityBtn();
  }

  handleLockResendCode(state: number, timer?: string): void {
    if (!this.needsCode) return;
    this.resendTimer = state === LOCK_STATE.LOCK ? timer : undefined;
    this.renderResendTimer();
  }

  @Event('input .auth-field')
  handleInputChange({ currentTarget: field }: JQuery.TriggeredEvent): void {
    if (field.name === 'email') {
      // The wait belongs to the address the code went to, so another address may ask at once. It
      // has to end before the button is checked below, because isValid() reads the lock.
      this.setResendLocked(false);
      this.showEmailValidity();
    }
    this.checkValidityBtn();
  }

  @Event('click .js-prev')
  handlePrevStep(): void {
    this.showStep(GUEST_SIGN_IN_STEP.DATA);
  }

  @Event('click .js-resend-code-btn')
  handleResendCode(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    if (this.isResendLocked) return;
    // Sent or refused, the wait starts again. The lock hides the button that was just pressed, so
    // the focus moves to the code field.
    const lock = () => {
      this.setResendLocked(true);
      this.setFocusOnInput();
    };
    this.requestCode(lock, lock);
  }

  /** Asking for a code is no attempt, so the lock doesn't hold it up. */
  protected get isBtnLock(): boolean {
    return this.lockTimer !== undefined && (!this.needsCode || this.isCodeStep);
  }

  protected isValid(): boolean {
    // Has to return before the guest is read: the data fields are not on this step, and reading
    // them would store empty strings over what was typed.
    if (this.isCodeStep) return this.readField('#tb-code').length >= CONSTRAINTS.MIN_SIGN_IN_CODE_LENGTH;
    const guest = this.readGuest();
    // The check also saves: each keystroke passes through here, and prepareData() takes the values
    // back when the form is drawn again.
    this.options.generalAuthState.set('externalUserData', guest);
    const isNameValid = guest.name.length >= CONSTRAINTS.MIN_SIGN_IN_USER_NAME_LENGTH;
    // After "Back" the wait still holds the button, so the same address cannot ask for another
    // code early.
    return isNameValid && this.checkValidityEmail() && !this.isResendLocked;
  }

  protected getButtonLabel(): string {
    if (this.isBtnLock) return this.t('try-again-external-user', { timer: this.lockTimer });
    return this.t(this.isCodeStep ? 'confirm-external-user' : 'sign-in-external-user');
  }

  protected submit(): void {
    if (this.isCodeStep) {
      this.$('.js-resend-info').prop('hidden', true);
      this.handleSignIn(this.readField('#tb-code'));
    } else if (!this.isRequestRunning) {
      // Asking for a code does not disable the button, so a double click gets here twice. The
      // check above keeps the guest as it was when the running request started.
      this.guest = this.readGuest();
      if (this.needsCode) this.requestCode(() => this.showStep(GUEST_SIGN_IN_STEP.CODE));
      else this.handleSignIn();
    }
  }

  private chooseMode(): void {
    this.isEmailAccessAvailable = compareAvailabilityFeatures(MIN_SERVER_VERSION.SIGN_IN_EMAIL_ACCESS);
    // Both are needed. Version 1.10.1 with a code link gives DIRECT, and so does a newer server
    // with a plain link.
    const isNeedAccessEmail = this.isEmailAccessAvailable && this.options.linkData.link?.useOneTimePassword;
    this.mode = isNeedAccessEmail ? GUEST_SIGN_IN_MODE.ONE_TIME_CODE : GUEST_SIGN_IN_MODE.DIRECT;
  }

  private get needsCode(): boolean {
    return this.mode === GUEST_SIGN_IN_MODE.ONE_TIME_CODE;
  }

  private get isCodeStep(): boolean {
    return this.step === GUEST_SIGN_IN_STEP.CODE;
  }

  /**
   * An older server requires the address without sending a code, a code link requires it to mail
   * the code, and only a plain link on a newer server leaves it to the guest.
   */
  private get isEmailOptional(): boolean {
    return this.isEmailAccessAvailable && !this.needsCode;
  }

  private get emailField(): string {
    // Both inputs can be in the form at once, since makeEmailOptional() hides the required one
    // without removing it.
    return this.isEmailOptional ? '#tb-email' : '#tb-required-email';
  }

  private get isResendLocked(): boolean {
    return Boolean(this.options.generalAuthState.get('isResendCodeLocked'));
  }

  private setResendLocked(isResendCodeLocked: boolean): void {
    this.options.generalAuthState.set({ isResendCodeLocked });
  }

  private showStep(step: number): void {
    this.step = step;
    this.render();
  }

  private prepareData(): object {
    const { t } = this;
    const typed = this.options.generalAuthState.get('externalUserData');
    const remembered = canKeyLinkRecord(this.linkId) ? localStorageManager.getRecord<GuestData>(this.linkId) : {};
    // An empty string falls through to the next source: with nothing typed or submitted, a
    // remembered "Mia" fills the name.
    const prefill = (field: keyof GuestData) => typed?.[field] || this.guest[field] || remembered?.[field];
    return {
      savedCredentials: { name: prefill('name'), email: prefill('email') },
      isEmailAccessAvailable: this.isEmailAccessAvailable,
      isEmailOptional: this.isEmailOptional,
      authEmail: t('auth-email-external-user'),
      authName: t('auth-name-external-user'),
      sendCode: t('send-code-external-user', { stripEmail: getStripEmail(this.guest.email) }),
      code: t('code-external-user'),
      notReceiveCode: t('did-not-receive-code-external-user'),
      sendCodeAgain: t('send-code-again-external-user'),
      back: t('back-external-user'),
    };
  }

  private makeEmailOptional(): void {
    const $required = this.$('#tb-required-email');
    // Must be read before the blur below, which would make the answer false. Only a cursor in the
    // address field is moved; one in the name stays.
    const hadFocus = $required.is(this.focusedField);
    // The whole template is rendered aside and just its optional part is taken over, so the name
    // field on screen keeps its text.
    const $complete = $('<form>').html(dataTemplate(this.prepareData()));
    $required.trigger('blur').closest('label').prop('hidden', true);
    this.$('.js-checkbox-wrapper').after($complete.find('.auth-form__optional'));
    this.renderCheckbox();
    this.showEmailValidity();
    if (hadFocus) this.setFocusOnInput();
  }

  private renderCheckbox(): void {
    const model = new CheckboxInputModel({
      viewValue: this.t('receive-email-notifications-external-user'),
      value: 'receive-email-notification',
      isChecked: false,
      textColor: 'var(--color-descr-message)',
      changeCheckedState: (isChecked: boolean) => this.toggleReceiveEmailNotification(isChecked),
    });
    const checkbox = new CheckboxComponent({ model });
    // Registered so that removeSubviews() in the next render() takes it down.
    this.registerSubview('notifications', checkbox);
    this.$('.js-checkbox-wrapper').append(checkbox.render().el);
  }

  private toggleReceiveEmailNotification(isChecked: boolean): void {
    // Set first, because both checks below read it. Ticking the box shows no error for an address
    // not typed yet; the button alone stays disabled.
    this.isReceiveEmailNotification = isChecked;
    this.$('#tb-email').closest('label').prop('hidden', !isChecked);
    if (!isChecked) this.showEmailValidity();
    this.checkValidityBtn();
  }

  private renderResendTimer(): void {
    const timer = this.resendTimer;
    this.$('.js-resend-info, .js-resend-code-btn').prop('hidden', this.isResendLocked);
    showLine(this.$('.js-resend-timer'), timer && this.t('send-code-available-external-user', { timer }));
    this.checkValidityBtn();
  }

  private readGuest(): { email: string; name: string } {
    return { email: this.readField(this.emailField), name: this.readField('#tb-name') };
  }

  private checkValidityEmail(): boolean {
    // An address nobody asked for passes whatever it holds: empty with the box unticked is valid,
    // "maria@" with it ticked is not.
    const isWanted = !this.isEmailOptional || this.isReceiveEmailNotification;
    return !isWanted || EMAIL_REGEX.test(this.readField(this.emailField));
  }

  private showEmailValidity(): void {
    const isValid = this.checkValidityEmail();
    this.markField(this.$(this.emailField), !isValid);
    this.showErrorMessage(isValid ? '' : this.t('incorrect-email-external-user'));
  }

  /** One at a time: a second code would make the first one, which the guest reads first, worthless. */
  private requestCode(onSent: () => void, onRefused?: () => void): void {
    // Covers the resend button too. Neither beginAttempt() nor failAttempt() is used here, so a
    // refusal does not count towards the attempt lock.
    if (this.isRequestRunning) return;
    this.hideErrorMessage();
    this.send<unknown, RequestFailure>(
      (...on) => userApiService.generateCodeForSignLink({ target: this.guest.email, linkUrl: this.linkId }, ...on),
      onSent,
      (failure) => {
        onRefused?.();
        this.showErrorMessage(this.describeRefusal(failure.responseJSON?.errCode));
      },
    );
  }

  private handleSignIn(code?: string): void {
    this.beginAttempt();
    // The password is added only for the request, so the remembered body is name, address and
    // server. It is stored before the answer comes and stays after a refusal.
    const body = { ...this.guest, server: this.options.linkData.server };
    if (canKeyLinkRecord(this.linkId)) localStorageManager.setAsJson(this.linkId, body);
    this.send<{ code?: number }, RequestFailure>(
      (...on) => userApiService.signLink(this.linkId, { ...body, ...(code && { password: code }) }, ...on),
      (answer) => this.handleAnswer(answer),
      (failure) => this.failAttempt(this.describeRefusal(failure.responseJSON?.errCode)),
    );
  }

  private handleAnswer(answer: { code?: number }): void {
    localStorageManager.set(LocalStorageLoginExternalUser, 1);
    // A refusal can also arrive as a successful response, with a code in place of the session; it
    // then counts as a failed attempt like any other.
    if (!isSignInAnswer(answer)) {
      this.failAttempt(this.describeRefusal(answer.code));
      return;
    }
    loginUserManager.acceptSignIn(answer);
    this.finishSignIn(answer.hasChats);
  }

  private describeRefusal(code?: number): string {
    return this.t(REFUSAL_TEXTS.get(code) ?? 'unexpected-error-hint-external-user');
  }
}
