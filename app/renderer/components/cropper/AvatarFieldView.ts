import type Backbone from 'backbone';
import { Event } from '../../core/mvc';
import { takeFocus } from '../focus';
import { BaseView, controlText, View } from '../view';
import { AvatarCropperView, type CroppedPicture } from './AvatarCropperView';
import template from './AvatarFieldView.hbs';
import './AvatarFieldView.css';

/** The server names a picture also for those who have none. */
const DEFAULT_PICTURE = /\/default$/;

/** A round picture with the ways to choose another and to remove it. Subclasses know whose it is and keep the new one. */
@View({ className: 'avatar-field' })
export abstract class AvatarFieldView<
  TModel extends Backbone.Model | undefined = undefined,
  Options = unknown,
> extends BaseView<TModel, Options> {
  protected abstract findAddress(): string | undefined;
  /** Null when it was removed. */
  protected abstract takePicture(picture: CroppedPicture | null): void;

  render(): this {
    this.$el.html(template({ chooseLabel: controlText('choosePicture'), removeLabel: controlText('removePicture') }));
    this.$('.js-avatar').on('error', ({ target }) => Object.assign(target, { hidden: true }));
    this.showPicture();
    return this;
  }

  @Event('click .js-choose-avatar')
  chooseFile(): void {
    this.$('.js-avatar-file')[0]?.click();
  }

  @Event('change .js-avatar-file')
  cropFile({ target }: JQuery.TriggeredEvent): void {
    const file: File | undefined = target.files[0];
    // Or the same file could not be chosen again.
    target.value = '';
    if (!file) return;
    const cropper = new AvatarCropperView({ file, onCrop: (picture) => this.changePicture(picture) });
    this.removeSubview('cropper');
    this.setSubview('cropper', cropper);
    void cropper.open();
  }

  @Event('click .js-remove-avatar')
  removePicture(): void {
    this.changePicture(null);
    takeFocus(this.$('.js-choose-avatar')[0]);
  }

  protected showPicture(): void {
    const address = this.findAddress();
    this.$('.js-avatar').attr('src', address ?? null);
    this.$('.js-avatar').prop('hidden', !address);
    this.$('.js-remove-avatar').prop('hidden', !address || DEFAULT_PICTURE.test(address));
  }

  private changePicture(picture: CroppedPicture | null): void {
    this.takePicture(picture);
    this.showPicture();
  }
}
