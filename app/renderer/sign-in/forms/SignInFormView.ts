import $ from 'jquery';
import { pressPasswordEye } from '../../components/controls/pressPasswordEye';
import { takeFocus } from '../../components/focus';
import { View } from '../../components/view';
import { RESPONSE_CODES } from '../../connection/codes';
import { type RequestFailure, userApiService } from '../../connection/rest';
import { isSignInAnswer, loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { CONSTRAINTS, LocalStorageKeyOrganization, LocalStorageKeyUserId } from '../../core/consts';
import { signinByNerloOmbra } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { localStorageManager } from '../../core/storage';
import { showLine } from '../frame';
import { passwordTexts } from '../texts/passwordSignInTranslations';
import { AUTH_FORM, AuthFormView } from './AuthFormView';
import template from './SignInFormView.hbs';

const WRONG_CREDENTIALS = new Set<unknown>([
  RESPONSE_CODES.responsecodeSigninNoUserid,
  RESPONSE_CODES.responsecodeSigninNoPassword,
  RESPONSE_CODES.responsecodeSigninNoOrganizationId,
  RESPONSE_CODES.responsecodeSigninWrongUserCredentials,
  RESPONSE_CODES.responsecodeSigninWrongOrganizationId,
  RESPONSE_CODES.responsecodeSigninWrongUserId,
  RESPONSE_CODES.responsecodeSigninWrongPassword,
  RESPONSE_CODES.responsecodeSigninInnerUserInvalidData,
  RESPONSE_CODES.SIGN_IN_INVALID_DATA,
]);

const EYES = '.js-show-password, .js-hide-password';

/** The organisation's own people sign in here: with login and password, or through the corporate server. */
@View(AUTH_FORM)
export class SignInFormView extends AuthFormView {
  declare private t: ReturnType<typeof passwordTexts>['t'];
  declare private isSingleOrg: boolean;

  initialize(): void {
    this.t = passwordTexts().t;
  }

  render(): this {
    this.isSingleOrg = hasSingleOrganization();
    this.$el.html(this.draw());
    this.checkValidityBtn();
    this.whenInPlace(() => {
      this.focusFirstEmptyField();
      this.showCorporateError();
    });
    return this;
  }

  /** The server has told its features only now. What is typed stays, and so does the cursor. */
  takeFeatures(): void {
    if (isInternalLoginHidden()) {
      // Nothing that could have been typed leads into this server.
      this.render();
      return;
    }
    this.isSingleOrg ||= hasSingleOrganization();
    const $complete = $('<form>').html(this.draw());
    const $focused = this.focusedField.filter('#tb-organization');
    // Nobody has typed there yet: the cursor came with the form, and goes on with it.
    const isUntouched = this.isSingleOrg && $focused.val() === '';
    if (isUntouched) $focused.trigger('blur');
    this.removeNeedlessField();
    if (isUntouched) this.focusFirstEmptyField();
    if (this.$('.js-sign-in-by-nerlo').length === 0)
      this.$('.auth-form__buttons-wrapper').append($complete.find('.auth-form__separator, .js-sign-in-by-nerlo'));
    this.checkValidityBtn();
  }

  /** Only after a press has ended: the fields below move up. */
  @Event('keyup .auth-field')
  @Event('click .auth-field')
  removeNeedlessField(): void {
    if (this.isSingleOrg) this.$('#tb-organization').not(this.focusedField).closest('label').remove();
  }

  @Event('click .js-sign-in-by-nerlo')
  handleAuthenticationByNerlo(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    signinByNerloOmbra();
  }

  @Event('input .auth-field')
  handleInputChange({ currentTarget: field }: JQuery.TriggeredEvent): void {
    const isPassword = field.id === 'tb-password';
    if (!isPassword || !field.value) this.hideErrorMessage();
    if (isPassword) this.handleValidatePassword(field.value);
    this.checkValidityBtn();
  }

  @Event('keydown #tb-password')
  handlePressedTabKey(event: JQuery.KeyDownEvent): void {
    if (event.key !== 'Tab' || event.shiftKey) return;
    event.preventDefault();
    if (this.canSubmit) takeFocus(this.$('#btn-login')[0]);
    else this.setFocusOnInput(event.currentTarget);
  }

  @Event(`mousedown ${EYES}`)
  @Event(`click ${EYES}`)
  handleTogglePassword(event: JQuery.TriggeredEvent): void {
    const [$show, $hide] = [this.$('.js-show-password'), this.$('.js-hide-password')];
    pressPasswordEye(event, { $show, $hide, $fields: this.$('#tb-password') });
  }

  protected isValid(): boolean {
    return (
      this.readField('#tb-username').length >= CONSTRAINTS.MIN_SIGN_IN_USER_LOGIN_LENGTH &&
      this.readField('#tb-password').length >= CONSTRAINTS.MIN_SIGN_IN_PASSWORD_LENGTH &&
      (this.isSingleOrg || this.readField('#tb-organization').length >= CONSTRAINTS.MIN_SIGN_IN_ORGANISATION_LENGTH)
    );
  }

  protected getButtonLabel(): string {
    return this.isBtnLock ? this.t('try-again-inner-user', { timer: this.lockTimer }) : this.t('sign-in-inner-user');
  }

  protected submit(): void {
    this.beginAttempt();
    const userid = this.readField('#tb-username');
    const password = this.readField('#tb-password');
    const organizationid = this.isSingleOrg ? '' : this.readField('#tb-organization');
    localStorageManager.set(LocalStorageKeyUserId, userid);
    if (organizationid) localStorageManager.set(LocalStorageKeyOrganization, organizationid);

    this.send<{ code?: number }, RequestFailure>(
      (...on) => userApiService.signIn({ userid, password, ...(organizationid && { organizationid }) }, ...on),
      (answer) => this.handleAnswer(answer, password),
      (failure) => this.handleRefusal(failure.code),
    );
  }

  private draw(): string {
    const { t, isSingleOrg } = this;
    const name = localStorageManager.get(LocalStorageKeyUserId);
    const organization = isSingleOrg ? null : localStorageManager.get(LocalStorageKeyOrganization);
    return template({
      savedCredentials: { name, organization },
      isSingleOrg,
      hasSignInByNerlo: Boolean(appStateManager.getNerloOauth2Info()?.enabled),
      isHideInternalLogin: isInternalLoginHidden(),
      login: t('login-inner-user'),
      password: t('password-inner-user'),
      organization: t('organization-inner-user'),
      showPassword: t('show-password-inner-user'),
      hidePassword: t('hide-password-inner-user'),
      signIn: t('sign-in-inner-user'),
      signInNerlo: t('sign-in-by-nerlo-inner-user'),
      nameLabelOr: t('or-inner-user'),
    });
  }

  private handleAnswer(answer: { code?: number }, password: string): void {
    if (!isSignInAnswer(answer)) {
      this.handleRefusal(answer.code);
      return;
    }
    const organization = this.isSingleOrg ? undefined : answer.organization;
    loginUserManager.acceptSignIn({ ...answer, organization }, { password });
    this.finishSignIn(answer.hasChats);
  }

  private handleRefusal(code?: number): void {
    const key = WRONG_CREDENTIALS.has(code) ? 'sign-in-invalid-data-inner-user' : 'unexpected-error-hint-inner-user';
    this.failAttempt(this.t(key));
  }

  private handleValidatePassword(password: string): void {
    const hasForeignLetters = /\P{ASCII}/u.test(password);
    this.markField(this.$('#tb-password'), hasForeignLetters);
    const hint = hasForeignLetters ? this.t('incorrect-keyboard-layout-hint-inner-user') : '';
    showLine(this.$('#auth-form-password-error'), hint);
  }

  private focusFirstEmptyField(): void {
    if (this.focusedField.length > 0) return;
    const fields = this.$('.auth-field').get() as HTMLInputElement[];
    takeFocus(
      fields.find(({ value }) => !value),
      { from: document.body },
    );
  }
}

function hasSingleOrganization(): boolean {
  return Boolean(appStateManager.getSingleOrgInfo()?.enabled);
}

function isInternalLoginHidden(): boolean {
  return Boolean(appStateManager.getIsHideInternalLoginInfo()?.enabled);
}
