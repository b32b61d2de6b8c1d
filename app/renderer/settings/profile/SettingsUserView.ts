/*
 * Shows the user's own profile, turns into a form at the first click, and sends what was edited
 * when save() is called. The baseline for the text is `description`: render() takes it from the
 * user record, opening the form passes it through the textarea, and a save moves it on to the
 * typed text at once. A refused request moves it back, so the same text counts as changed again.
 * Picture and text travel separately, while text and mood share a request if both have changed.
 */
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { changeOwnUser, userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { storedMood, UserMoodModalView } from '../../contacts';
import { config } from '../../core/config';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures, cutText, getTextAndColorForStatus } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { settingsTexts } from '../settingsTexts';
import { OwnAvatarView } from './OwnAvatarView';
import template from './SettingsUserView.hbs';

const SHOWN_FIELDS = ['name', 'description', 'mood', 'avatar', 'provider'] as const;

/** Picture, description and mood of the user. Save sends only what was changed here, and nothing twice. */
@View({ tagName: 'section', className: 'settings-list__block settings-list__item--profile' })
export class SettingsUserView extends BaseView<undefined> {
  declare private isEdit: boolean;
  /** What the server holds, as far as the open form knows. */
  declare private description: string;
  declare private avatar: OwnAvatarView;
  /** Absent on a server without moods. */
  declare private userMood?: UserMoodModalView;

  initialize(): void {
    this.isEdit = false;
    const user = loginUserManager.getUser();
    this.listenTo(user, 'change', () => {
      // What is being typed is not drawn over.
      if (!this.isEdit && SHOWN_FIELDS.some((field) => user.hasChanged(field))) this.render();
    });
  }

  render(): this {
    const { name, description } = loginUserManager.getUserJSON();
    const { type, text } = storedMood();
    const areUserStatusAvailable = compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_USER_MOOD);
    // The textarea yields a string, so a missing description has to compare as an empty one.
    this.description = description ?? '';
    this.removeSubviews();
    this.$el.html(
      template({
        name,
        description,
        areUserStatusAvailable,
        mood: getTextAndColorForStatus(type, text)?.text || localizationManager.get('user-status-not-set'),
        profileDescMaxLength: config.profileDescMaxLength,
        editLabel: settingsTexts().t('editProfile'),
      }),
    );
    // Given as a function, because the form opens after the avatar view is made.
    this.avatar = new OwnAvatarView({ isEdit: () => this.isEdit });
    this.registerSubview('avatar', this.avatar);
    this.renderSubview('avatar');
    this.userMood = areUserStatusAvailable ? new UserMoodModalView({ isPartOfForm: true }) : undefined;
    if (this.userMood) {
      this.registerSubview('user-mood', this.userMood);
      this.renderSubview('user-mood');
    }
    return this;
  }

  @Event('click')
  onShowEditUser(): void {
    // Clicks inside the open form arrive here too; going on would put the earlier text over what
    // was typed.
    if (this.isEdit) return;
    this.isEdit = true;
    this.$('#view-user, .js-edit-profile').prop('hidden', true);
    this.$('#edit-user').prop('hidden', false);
    // A textarea turns 'a\r\nb' into 'a\nb'. Measured against the raw text, an untouched
    // description would count as edited.
    this.field.value = this.description;
    // The field has its own line breaks.
    this.description = this.field.value;
    takeFocus(this.field);
    this.showLength();
  }

  @Event('input #user-description')
  handleDescChange(): void {
    const { field } = this;
    if (field.value.length > config.profileDescMaxLength) {
      // Written back only beyond the limit, since assigning a different value moves the caret to
      // the end.
      field.value = cutText(field.value, config.profileDescMaxLength);
    }
    this.showLength();
  }

  /** Enter alone saves. */
  @Event('keydown #user-description')
  keepLineBreak(event: JQuery.KeyDownEvent): void {
    // Shift+Enter is kept from handlers further up and just breaks the line; a plain Enter goes on
    // to them.
    if (event.key === 'Enter' && event.shiftKey) event.stopPropagation();
  }

  save(): (Promise<boolean> | undefined)[] {
    if (!this.isEdit) return [];
    return [this.saveProfile(), this.savePicture()];
  }

  private savePicture(): Promise<boolean> | undefined {
    const picture = this.avatar.takeChange();
    return (
      picture &&
      changeOwnUser(['avatar'], (success) => userApiService.updateAvatar(picture.file, success), picture.takeBack)
    );
  }

  private saveProfile(): Promise<boolean> | undefined {
    const [before, typed] = [this.description, this.field.value];
    const mood = this.userMood?.submit();
    const takeBack = () => {
      // Moves back only if no later save has moved on. With 'a' stored, 'b' under way and 'c' sent
      // after it, a refusal of 'b' finds 'c' here and leaves it.
      if (this.description === typed) this.description = before;
    };
    // Set before the answer comes, so a second Save in the meantime sees no difference and does
    // not send the text again.
    this.description = typed;
    // Compared untrimmed but sent trimmed: 'a' changed to 'a ' is still sent, as 'a'. A cleared
    // description gives '', which must be sent too, hence the checks against undefined below.
    const text = typed === before ? undefined : typed.trim();
    if (text !== undefined && mood !== undefined) {
      const send = (success: Parameters<typeof userApiService.updateProfile>[2]) =>
        userApiService.updateProfile(text, mood, success);
      return changeOwnUser(['description', 'mood'], send, takeBack);
    }
    if (text !== undefined) {
      return changeOwnUser(['description'], (success) => userApiService.updateUserDesc(text, success), takeBack);
    }
    if (mood === undefined) return undefined;
    return changeOwnUser(['mood'], (success) => userApiService.updateUserMood(mood, success));
  }

  /**
   * Looked up at each use, because render() replaces the element.
   */
  private get field(): HTMLTextAreaElement {
    return this.$('#user-description')[0] as HTMLTextAreaElement;
  }

  private showLength(): void {
    this.$('.js-description-length').text(this.field.value.length);
  }
}
