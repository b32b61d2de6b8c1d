/*
 * Ties the shared picture field to a room's record. A picture taken or removed is written into the
 * record, whose change events redraw the field with the address from `findAddress`.
 */
import { AvatarFieldView, type CroppedPicture } from '../../components/cropper';
import { View } from '../../components/view';
import { avatarAddress } from '../../core/helpers';
import { ListenToModel } from '../../core/mvc';
import type { RoomModel } from '../../records/rooms';

/** The room's picture. In the record `file` is the new one, null for "remove it", and absent while untouched. */
@View()
export class GroupAvatarView extends AvatarFieldView<RoomModel, { handleAvatarChange(): void }> {
  @ListenToModel('change:readOnly change:avatar change:file')
  showPicture(): void {
    super.showPicture();
    this.$el.toggleClass('avatar-field--channel', Boolean(this.model.get('readOnly')));
  }

  protected findAddress(): string | undefined {
    const { file, temporaryImage, avatar } = this.model.attributes;
    // Once `file` is present the stored avatar no longer counts: null leaves no address, and a new
    // file is shown from `temporaryImage`.
    if (file !== undefined) return (file && temporaryImage) || undefined;
    const thumbnail = avatar?.thumbnail?.nameOnServer;
    // An address "room/a.png" becomes "group/a.png"; a thumbnail named "a.png" gives the same
    // path.
    const path =
      typeof avatar === 'string' ? String(avatar).replace(/^room/, 'group') : thumbnail && `group/${thumbnail}`;
    return path ? avatarAddress(path) : undefined;
  }

  protected takePicture(picture: CroppedPicture | null): void {
    // Both fields go in one `set`, so a listener to `file` already finds the matching image.
    this.model.set({ file: picture?.file ?? null, temporaryImage: picture?.dataUrl ?? null });
    this.options.handleAvatarChange();
  }
}
