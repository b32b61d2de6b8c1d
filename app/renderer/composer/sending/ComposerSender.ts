import { offlineManager } from '../../connection/offline';
import { APP_EVENTS, channel } from '../../core/bus';
import { encryptForSending } from '../../core/cipher';
import {
  buildMessage,
  DocumentMessageSender,
  FileUploadHelper,
  type SendOptions,
  unsentMessages,
} from '../../message-actions';
import { MESSAGE_TYPE, type MessageAttributes, type MessageModel } from '../../records/messages';
import type { FieldDraft } from '../drafts/FieldDraft';
import { roomDrafts } from '../drafts/roomDrafts';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { readMarkup, type WrittenText } from '../editor/WrittenText';
import type { ComposerState } from '../modes/ComposerState';
import type { ModeSwitch } from '../modes/ModeSwitch';
import { resendAsOwn, sendAlong, sendForwardMessages } from './forwarding';

export type SendToFavorites = (messages: MessageModel[], options?: SendOptions) => unknown;

const NO_TEXT: WrittenText = { message: '', entities: [] };
const WITH_CAPTION: unknown[] = [MESSAGE_TYPE.FILE, MESSAGE_TYPE.NERLODOCUMENT];

/** Turns what the composer holds into messages. The field is emptied only when they are on their way. */
export class ComposerSender {
  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
    private readonly drafts: FieldDraft,
    private readonly modes: ModeSwitch,
    private readonly sendMessageForPersonalChat: SendToFavorites,
  ) {}

  canSend(): boolean {
    const { intent, targets } = this.state;
    const attachments = intent.contact ? [] : this.state.attachments.models;
    const isUnready = ({ attributes }: MessageModel) => Boolean(attributes.hasDragAndDropFile || attributes.error);
    if (targets.length === 0 || attachments.some(isUnready)) return false;
    if (intent.edit) {
      return this.editor.isChanged() && (this.editor.hasText() || WITH_CAPTION.includes(intent.edit.get('type')));
    }
    return this.editor.hasText() || attachments.length > 0 || intent.forwardMessages.length > 0;
  }

  handleSendMessage(options?: SendOptions): void {
    if (!this.canSend()) return;
    const { intent, attachments, roomID, targets } = this.state;
    const text = readMarkup(this.editor.getHtmlString(), roomID);
    if (intent.edit) {
      this.modes.edit.save(text);
      return;
    }
    // Before anything leaves: half of a send could not be taken back.
    if (encryptForSending(text.message) === null) return;

    const isForward = intent.forwardMessages.length > 0;
    const isPlainText = !isForward && !intent.contact && attachments.length === 0;
    this.drafts.handleSent(isPlainText && !offlineManager.showStatus);
    for (const chat of targets) if (chat.roomID !== roomID) roomDrafts.of(chat);
    if (intent.contact) this.share(text);
    else if (isForward) this.forward(text, options);
    else if (isPlainText) this.sendText(text, options);
    else this.sendAttachments(text, options);

    this.editor.fill('');
    if (intent.contact) this.modes.forward.closeMessageForward();
    else this.modes.closeMessageMedia();
    if (intent.contact) channel('chats-channel').trigger(APP_EVENTS.CONTACT_SHARE_FINISH, true);
  }

  /** The field's text stays. */
  sendStickerMessage(url: string, options?: SendOptions): void {
    const { roomID, replyTarget, chat } = this.state;
    if (!url || chat.isReadOnlyChat()) return;
    sendAlong('sticker', { roomID, message: url, replyMessage: replyTarget }, options);
    if (replyTarget) this.modes.closeMessageReply();
  }

  private sendText(text: WrittenText, options?: SendOptions): void {
    const message = buildMessage('text', { ...text, roomID: this.state.roomID, replyMessage: this.state.replyTarget });
    if (message) unsentMessages.send(message, options);
  }

  /** The first attachment carries a reply, and its text. Otherwise only a single one does: several follow the text. */
  private sendAttachments(text: WrittenText, options?: SendOptions): void {
    const { attachments, replyTarget, roomID } = this.state;
    const isCaption = Boolean(replyTarget) || attachments.length === 1;
    if (text.message && !isCaption) this.sendText(text, options);
    for (const [index, { attributes }] of [...attachments.models].entries()) {
      const isFirst = index === 0;
      const caption = isFirst && isCaption ? text : NO_TEXT;
      const preview: MessageAttributes = { ...attributes, ...caption, roomID, created: Date.now() };
      const reply = isFirst ? replyTarget : undefined;
      if (preview.type === MESSAGE_TYPE.NERLODOCUMENT) DocumentMessageSender.sendMessage(preview, reply, options);
      else FileUploadHelper.handleSend(preview, reply, options);
    }
  }

  private forward(comment: WrittenText, chosenOptions?: SendOptions): void {
    const { intent, attachments, targets } = this.state;
    const { isHiddenLabel, isHiddenNameSender, isPicking } = intent;
    const forwardMessages = [...intent.forwardMessages];
    const options = isPicking ? undefined : chosenOptions;
    for (const chat of targets) {
      const roomID = chat.roomID ?? '';
      if (comment.message && !isHiddenNameSender) sendAlong('text', { roomID, ...comment }, options);
      if (roomID === this.state.roomID) FileUploadHelper.handleUploadFiles(attachments, options);
      if (isHiddenNameSender) {
        for (const message of forwardMessages) resendAsOwn(message, { roomID, comment, isHiddenLabel, options });
      } else if (chat.hasPersonalChat()) {
        this.sendMessageForPersonalChat(forwardMessages, options);
      } else {
        sendForwardMessages(roomID, forwardMessages);
      }
    }
  }

  private share(text: WrittenText): void {
    for (const chat of this.state.targets) sendAlong('contact', { roomID: chat.roomID ?? '', ...text });
  }
}
