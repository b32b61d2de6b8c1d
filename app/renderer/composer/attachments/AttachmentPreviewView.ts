/*
 * Draws a pending attachment as a list row. Rendering narrows the model's media type to one of the
 * four in the table, builds a local media view for it and puts that view into the template's
 * thumbnail place. The cross only removes the model from its collection; the collection's own
 * `remove` handling does the rest.
 */
import { keepFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { Event } from '../../core/mvc';
import { type MediaMessageOptions, MediaMessageView } from '../../media';
import type { MessageModel } from '../../records/messages';
import template from './AttachmentPreviewView.hbs';

const { PHOTO, VIDEO, FILE, NERLODOCUMENT } = CHAT_MEDIA_TYPES;

const MEDIA_CLASSES: Record<number, string> = {
  [PHOTO]: 'message__media-photo--keyboard',
  [VIDEO]: 'message__media-video--keyboard',
  [FILE]: 'message__media-file--keyboard',
  [NERLODOCUMENT]: 'message__media-nerlodocument--keyboard',
};

export type ChatOfAttachments = Pick<MediaMessageOptions, 'chatModel'>;

/** One pending attachment: thumbnail, name, size and the cross that takes it out. */
@View({ className: 'dialog-keyboard__message-preview-media attachment-row', attributes: { role: 'listitem' } })
export class AttachmentPreviewView extends BaseView<MessageModel, ChatOfAttachments> {
  initialize(): void {
    // Rendering replaces the row's whole HTML, including a cross that may have the focus, so it
    // runs inside `keepFocus`.
    this.listenTo(this.model, 'change:hasDragAndDropFile', () => keepFocus(this.el, () => this.render()));
  }

  render(): this {
    const { model, options } = this;
    const { nerloDocument, fileOriginalName, fileSize, messageMediaType = FILE } = model.toJSON();
    // The default above covers only undefined. Null, or a type without an entry in the table,
    // becomes FILE here, so the media view and the class agree.
    const mediaType = messageMediaType in MEDIA_CLASSES ? messageMediaType : FILE;
    const media = new MediaMessageView({ model, mediaType, chatModel: options.chatModel, isLocal: true });

    this.removeSubviews();
    this.setSubview('media', media);
    this.$el.html(template({ title: nerloDocument?.name ?? fileOriginalName, description: fileSize }));
    this.$('.attachment-row__media').append(media.render().$el.addClass(MEDIA_CLASSES[mediaType] ?? ''));
    return this;
  }

  @Event('click .js-delete-media')
  handleRemove(): void {
    this.collection.remove(this.model);
  }
}
