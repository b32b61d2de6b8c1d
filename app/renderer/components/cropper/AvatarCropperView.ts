/*
 * Opens a popup in which the user frames part of an image, and hands the result on as a PNG file
 * and a data URL. `open` decodes the file while the crop box code loads, puts the popup into the
 * page, claims Enter and Escape, and builds the `CropBox` last. Saving disables the buttons and
 * keeps the popup for another second; cancelling removes it at once. Both ways end in `remove`,
 * which gives back what `open` claimed.
 */
import $ from 'jquery';
import { tell } from '../../core/alerts';
import { ALLOWED_IMAGE_MIME_TYPES } from '../../core/consts';
import { Event } from '../../core/mvc';
import { readAsDataUrl, toLoadable } from '../../core/pictures';
import { trapFocus } from '../focus';
import { avatarCropperPopupTemplate, setButtonDisabled } from '../popup';
import { BaseView, claimKey, type KeyClaim, View } from '../view';
import type { CropBox } from './CropBox';

const SIDE_PX = 200;
const CLOSING_DELAY_MS = 1000;
const KEY_NAME = 'cropperViewEvent';

export interface CroppedPicture {
  file: File;
  dataUrl: string;
}

/**
 * A type that is not allowed, a failed read, broken data and a picture without size all give
 * undefined, so `open` has a single failure to handle.
 */
async function loadPicture(file: File): Promise<HTMLImageElement | undefined> {
  if (!ALLOWED_IMAGE_MIME_TYPES.includes(file.type)) return undefined;
  try {
    const picture = Object.assign(new Image(), { alt: '', src: await readAsDataUrl(await toLoadable(file)) });
    await picture.decode();
    return picture.naturalWidth > 0 && picture.naturalHeight > 0 ? picture : undefined;
  } catch {
    return undefined;
  }
}

/** Cuts a square of 200 pixels out of one file, and goes. Only Save calls `onCrop`: a cancel changes nothing. */
@View()
export class AvatarCropperView extends BaseView<undefined, { file: File; onCrop(picture: CroppedPicture): void }> {
  declare private box?: CropBox;
  /**
   * `declare` emits no field. A plain one could be reset to undefined after the base constructor
   * has run `initialize`, losing the list made there.
   */
  declare private releases: (() => void)[];
  declare private enterClaim?: KeyClaim;
  declare private closingTimer?: number;
  declare private isRemoved?: boolean;

  initialize(): void {
    this.releases = [];
  }

  /** A file that is no picture gets an alert instead. */
  async open(): Promise<void> {
    const [picture, { CropBox }] = await Promise.all([loadPicture(this.options.file), import('./CropBox')]);
    // The view may be removed while the file loads. Going on would show a popup and claim keys
    // after `remove` has already done its releasing.
    if (this.isRemoved) return;
    if (!picture) return void tell('upload-file-warning-title', 'upload-file-warning-not-supported-type');

    this.$el.html(avatarCropperPopupTemplate({})).children().show();
    // The popup has to be in the page before the box is built, because `CropBox` measures its
    // holder.
    $('#main-modal').append(this.el);
    this.$('button').on('keydown', (event) => {
      // Enter on a focused button already clicks it. If the event went on to the key claim, Enter
      // on Cancel would save as well.
      if (event.key === 'Enter') event.stopPropagation();
    });
    this.enterClaim = claimKey('enter', KEY_NAME, (event) => this.handleCrop(event));
    this.releases.push(
      trapFocus(this.$('.cropper-dialog')[0] ?? null),
      claimKey('escape', KEY_NAME, () => this.handleCropDrop()).release,
      this.enterClaim.release,
    );
    this.box = new CropBox(this.$('.img-container')[0] as HTMLElement, picture);
  }

  @Event('click .js-cropper-submit-btn')
  handleCrop(event: { preventDefault(): void }): void {
    event.preventDefault();
    // A second Enter must not save what lies beneath.
    this.enterClaim?.renew();
    // There is no box until `open` has finished, and a running timer means that the picture has
    // been handed over already.
    if (!this.box || this.closingTimer) return;
    const dataUrl = this.box.cut(SIDE_PX).toDataURL('image/png');
    // `atob` gives one character for each byte, and its code is the byte's value: the text 'AAEC'
    // after the comma becomes 0, 1, 2.
    const bytes = Uint8Array.from(atob(dataUrl.slice(dataUrl.indexOf(',') + 1)), (byte) => byte.charCodeAt(0));
    this.options.onCrop({ dataUrl, file: new File([bytes], this.options.file.name, { type: 'image/png' }) });

    this.$('.img-loader').show();
    setButtonDisabled(this.$('button'), true);
    this.closingTimer = window.setTimeout(() => this.remove(), CLOSING_DELAY_MS);
  }

  @Event('click .js-cropper-cancel-btn')
  handleCropDrop(): void {
    this.remove();
  }

  remove(options?: unknown): this {
    this.isRemoved = true;
    clearTimeout(this.closingTimer);
    // `splice(0)` empties the list as it hands it over, so a second `remove` releases nothing
    // twice.
    for (const release of this.releases.splice(0)) release();
    return super.remove(options);
  }
}
