import { AvatarFieldView, type CroppedPicture } from '../../components/cropper';
import { View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { PROVIDERS } from '../../core/consts';
import { avatarAddress } from '../../core/helpers';

/** The user's own picture, and what is to become of it at Save. */
@View()
export class OwnAvatarView extends AvatarFieldView<undefined, { isEdit(): boolean }> {
  /** Null stands for its removal. Absent while there is nothing to save. */
  declare private change?: CroppedPicture | null;

  render(): this {
    super.render();
    this.$('.js-choose-avatar').prop('disabled', this.isNotAbilitySetAvatar);
    return this;
  }

  /** The first click on the profile only begins the editing. */
  chooseFile(): void {
    if (this.options.isEdit()) super.chooseFile();
  }

  /** Hands out the file to send, once, and the way to take it back when that fails. */
  takeChange(): { file: File | null; takeBack(): void } | undefined {
    const { change } = this;
    if (change === undefined) return undefined;
    this.change = undefined;
    return {
      file: change?.file ?? null,
      takeBack: () => {
        if (this.change === undefined) this.change = change;
      },
    };
  }

  protected showPicture(): void {
    super.showPicture();
    if (this.isNotAbilitySetAvatar) this.$('.js-remove-avatar').prop('hidden', true);
  }

  protected findAddress(): string | undefined {
    if (this.change !== undefined) return this.change?.dataUrl;
    const name = loginUserManager.getUserJSON().avatar?.picture?.nameOnServer;
    return name ? avatarAddress(`user/${name}`) : undefined;
  }

  protected takePicture(picture: CroppedPicture | null): void {
    this.change = picture;
  }

  /** These users have their picture from the suite. */
  private get isNotAbilitySetAvatar(): boolean {
    return loginUserManager.getUserProvider() === PROVIDERS.NERLO_OMBRA;
  }
}
