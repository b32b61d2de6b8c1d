import { AvatarCropperView } from '../../components/cropper';
import { BaseView, View } from '../../components/view';
import { config } from '../../core/config';
import { Event, ListenToModel } from '../../core/mvc';
import type { RoomAttributes, RoomModel } from '../../records/rooms';
import { groupTexts } from '../groupTexts';
import template from './GroupAvatarView.hbs';

function pictureAddress({ file, temporaryImage, avatar }: RoomAttributes): string | undefined {
  if (file !== undefined) return (file && temporaryImage) || undefined;
  const thumbnail = avatar?.thumbnail?.nameOnServer;
  const path =
    typeof avatar === 'string' ? String(avatar).replace(/^room/, 'group') : thumbnail && `group/${thumbnail}`;
  return path ? `${config.APIEndpoint}/avatar/${path.split('/').map(encodeURIComponent).join('/')}` : undefined;
}

/** The room's picture. In the record `file` is the new one, null for "remove it", and absent while untouched. */
@View({ className: 'group-avatar' })
export class GroupAvatarView extends BaseView<RoomModel, { handleAvatarChange(): void }> {
  render(): this {
    const { t } = groupTexts();
    this.$el.html(template({ chooseLabel: t('choose-picture'), removeLabel: t('remove-picture') }));
    this.$('.js-avatar').on('error', ({ target }) => Object.assign(target, { hidden: true }));
    this.showPicture();
    return this;
  }

  @Event('click .js-choose-avatar')
  chooseFile(): void {
    this.$('.js-avatar-file')[0]?.click();
  }

  @Event('change .js-avatar-file')
  handleGroupIconChange({ target }: JQuery.TriggeredEvent): void {
    const file: File | undefined = target.files[0];
    // Or the same file could not be chosen again.
    target.value = '';
    if (!file) return;
    const cropper = new AvatarCropperView({ file, onCrop: (crop) => this.setGroupAvatar(crop.file, crop.dataUrl) });
    this.removeSubview('cropper');
    this.setSubview('cropper', cropper);
    void cropper.open();
  }

  @Event('click .js-remove-avatar')
  removeGroupImage(): void {
    this.setGroupAvatar(null, null);
    this.$('.js-choose-avatar').trigger('focus');
  }

  @ListenToModel('change:readOnly')
  showPicture(): void {
    const address = pictureAddress(this.model.attributes);
    this.$el.toggleClass('group-avatar--channel', Boolean(this.model.get('readOnly')));
    this.$('.js-avatar').attr('src', address ?? null);
    this.$('.js-avatar, .js-remove-avatar').prop('hidden', !address);
  }

  private setGroupAvatar(file: File | null, temporaryImage: string | null): void {
    this.model.set({ file, temporaryImage });
    this.options.handleAvatarChange();
    this.showPicture();
  }
}
