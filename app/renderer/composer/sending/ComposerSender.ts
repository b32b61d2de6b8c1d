/*
 * Checks whether the composer's content may go, takes it out as one Content object and passes that
 * on by kind. An edit is saved through the mode switch. Plain texts, attachments and forwards into
 * the open chat are queued in waitingSends and leave when it calls back, while contacts and
 * forwards to picked chats go at once. Only after that is the field emptied and the mode closed,
 * so the later steps must read Content and not the state.
 */
import { omit } from 'underscore';
import { offlineManager } from '../../connection/offline';
import { tell } from '../../core/alerts';
import { serverTime } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { encryptForSending } from '../../core/cipher';
import { getRandomString } from '../../core/helpers';
import {
  buildForward,
  buildMessage,
  DocumentMessageSender,
  FileUploadHelper,
  type SendOptions,
  unsentMessages,
} from '../../message-actions';
import type { ChatModel } from '../../records/chats';
import { MESSAGE_TYPE, type MessageAttributes, MessageModel } from '../../records/messages';
import { lacksContent } from '../attachments';
import { composerText } from '../composerTexts';
import type { FieldDraft } from '../drafts/FieldDraft';
import { draftText } from '../drafts/joinDrafts';
import { putBack } from '../drafts/putBack';
import { roomDrafts } from '../drafts/roomDrafts';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { readMarkup, type WrittenText } from '../editor/WrittenText';
import type { ComposerState, Intent } from '../modes/ComposerState';
import type { ModeSwitch } from '../modes/ModeSwitch';
import { resendAsOwn, sendAlong, takesComment } from './forwarding';
import { waitingSends } from './waitingSends';

export type SendToFavorites = (messages: MessageModel[], options?: SendOptions) => unknown;

/** As enciphered. The server takes no longer one, and says nothing: neither would "Redo" help. */
const MAX_SENT_LENGTH = 700_000;
/**
 * Spread over an attachment to blank its own message and entities when the text does not belong to
 * it.
 */
const NO_TEXT: WrittenText = { message: '', entities: [] };
const WITH_CAPTION: unknown[] = [MESSAGE_TYPE.FILE, MESSAGE_TYPE.NERLODOCUMENT];

/** What one send takes out of the composer. By the time it leaves, other things may stand there. */
interface Content {
  roomID: string;
  chat: ChatModel;
  text: WrittenText;
  replyMessage?: MessageModel;
  intent: Readonly<Intent>;
  targets: readonly ChatModel[];
  options?: SendOptions;
}

/** With its caption, to be attached again. */
function putBackFile(chat: ChatModel, preview: MessageAttributes, reply?: MessageModel): void {
  const { message = '', entities = [] } = preview;
  // The caption moves from the attachment into the draft, and the copy gets a localID of its own.
  const attachment = new MessageModel({ ...preview, message: '', entities: [], localID: `_${getRandomString()}` });
  const draft = { ...draftText({ message, entities }), ...(reply && { repliedMessageId: reply.id }) };
  // Without a caption and a reply there is no draft to restore, so null goes in its place.
  putBack(chat, [attachment], [message || reply ? { ...draft, repliedMessage: reply?.attributes } : null]);
}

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
    // While the state is borrowed, the attachments in it neither block a send nor make one
    // possible.
    const attachments = this.state.isBorrowed ? [] : this.state.attachments.models;
    const isUnready = (attachment: MessageModel) => lacksContent(attachment) || Boolean(attachment.get('error'));
    if (targets.length === 0 || this.drafts.awaitsForward || attachments.some(isUnready)) return false;
    if (intent.isNext) return this.editor.hasText();
    if (intent.edit) {
      // An edit must change something. It may end up empty only for the types in WITH_CAPTION,
      // where the file remains without its caption; a text message needs words.
      return this.editor.isChanged() && (this.editor.hasText() || WITH_CAPTION.includes(intent.edit.get('type')));
    }
    return this.editor.hasText() || attachments.length > 0 || intent.forwardMessages.length > 0;
  }

  handleSendMessage(options?: SendOptions): void {
    if (!this.canSend()) return;
    const { intent, attachments, roomID, targets, chat } = this.state;
    const replyMessage = this.drafts.repliedMessage;
    const markup = this.editor.getHtmlString();
    const text = readMarkup(markup, roomID);
    // Before anything leaves: half of a send could not be taken back.
    const enciphered = encryptForSending(text.message);
    // Up to here nothing has been changed, so a failed or too long encryption leaves field, draft
    // and mode as they were.
    if (enciphered === null) return;
    if (enciphered.length > MAX_SENT_LENGTH) {
      void tell({ title: composerText('too-long'), message: composerText('send-in-parts'), isAlert: true });
      return;
    }
    // The field is not emptied here, as the save belongs to the edit mode. What is typed behind an
    // edit has isNext set and goes on below as a message of its own.
    if (intent.edit && !intent.isNext) {
      this.modes.edit.save(text);
      return;
    }

    const content: Content = { roomID, chat, text, replyMessage, intent, targets, options };
    if (intent.isNext) {
      const { answer } = this.modes.edit;
      waitingSends.add({
        chat,
        draft: draftText(text),
        attachments: [],
        answer,
        // The closure holds the content from this moment, since the field is refilled before it
        // runs.
        leave: () => this.sendText(content),
      });
      this.editor.fill('');
      this.modes.edit.awaitPause();
      this.drafts.updateDraft();
      return;
    }
    const isForward = intent.forwardMessages.length > 0;
    const isPlainText = !isForward && !intent.contact && attachments.length === 0;
    // Read before handleSent is called, so that the draft given to waitingSends is the one from
    // before the send.
    const waiting = this.drafts.read();
    // What waits aside while a comment from another chat stands in the field stays.
    const draft = waiting && { ...omit(waiting, 'entities'), ...draftText(text) };
    intent.comment?.handleSent(markup);
    // True just for a bare text that can leave directly: online, with no forward, contact or file,
    // and no earlier send still waiting in this chat.
    this.drafts.handleSent(isPlainText && !offlineManager.showStatus && !waitingSends.isBusy(roomID));
    for (const target of targets) if (target.roomID !== roomID) roomDrafts.of(target);
    if (intent.contact) this.share(content);
    // What was picked before may still be on its way into this chat, but has nothing to do with others.
    else if (intent.isPicking) this.forward(content, []);
    else
      waitingSends.add({
        chat,
        draft,
        attachments: attachments.handOver(),
        leave: (files) => this.leave(content, files),
      });

    this.editor.fill('');
    if (intent.contact || intent.isPicking) this.modes.forward.closeMessageForward();
    else this.modes.closeMessageMedia();
    // Emptying the field and closing the mode can bring back what had been put aside. The next
    // typing is then kept apart from it, or a hasty Enter would send it.
    if (this.editor.hasText() || this.state.hasAnythingAside) this.modes.edit.beginNext();
    if (intent.contact) channel('chats-channel').trigger(APP_EVENTS.CONTACT_SHARE_FINISH, true);
  }

  /** The field's text stays. */
  sendStickerMessage(url: string, options?: SendOptions): void {
    const { roomID, replyTarget, chat } = this.state;
    if (!url || chat.isReadOnlyChat()) return;
    sendAlong('sticker', { roomID, message: url, replyMessage: replyTarget }, options);
    if (replyTarget) this.modes.closeMessageReply();
  }

  /**
   * A forward is tested first because it may carry attachments too; forward() then sends both.
   */
  private leave(content: Content, attachments: MessageModel[]): void {
    if (content.intent.forwardMessages.length > 0) this.forward(content, attachments);
    else if (attachments.length === 0) this.sendText(content);
    else this.sendAttachments(content, attachments);
  }

  private sendText({ roomID, text, replyMessage, options }: Content): void {
    const message = buildMessage('text', { ...text, roomID, replyMessage });
    if (message) unsentMessages.send(message, options);
  }

  /** The first attachment carries a reply, and its text. Otherwise only a single one does: several follow the text. */
  private sendAttachments(content: Content, attachments: MessageModel[]): void {
    const { roomID, text, replyMessage, options } = content;
    // Three files with a text and no reply leave as four messages, the text first. With a reply
    // they are three, and the first has both text and reply.
    const isCaption = Boolean(replyMessage) || attachments.length === 1;
    if (text.message && !isCaption) this.sendText(content);
    for (const [index, { attributes }] of attachments.entries()) {
      const isFirst = index === 0;
      const caption = isFirst && isCaption ? text : NO_TEXT;
      const preview: MessageAttributes = { ...attributes, ...caption, roomID, created: serverTime.now() };
      const reply = isFirst ? replyMessage : undefined;
      // Only the upload path gets a callback that puts the file back into its chat.
      if (preview.type === MESSAGE_TYPE.NERLODOCUMENT) DocumentMessageSender.sendMessage(preview, reply, options);
      else FileUploadHelper.handleSend(preview, reply, options, () => putBackFile(content.chat, preview, reply));
    }
  }

  private forward({ text: comment, ...content }: Content, attachments: MessageModel[]): void {
    const { isHiddenLabel, isHiddenNameSender, isPicking } = content.intent;
    const forwardMessages = [...content.intent.forwardMessages];
    const options = isPicking ? undefined : content.options;
    // If at least one message can take the comment while the sender is hidden, no separate text is
    // sent, or the comment would arrive twice.
    const isTakenAlong = isHiddenNameSender && forwardMessages.some((message) => takesComment(message, isHiddenLabel));
    for (const chat of content.targets) {
      const roomID = chat.roomID ?? '';
      if (comment.message && !isTakenAlong) sendAlong('text', { roomID, ...comment }, options);
      // Files go only to the chat they were attached in, behind the comment, however many targets
      // there are.
      if (roomID === content.roomID) FileUploadHelper.handleUploadFiles({ models: attachments }, options);
      // Hidden names need new messages, built one by one. Otherwise the personal chat has its own
      // callback, and other chats get one forward call for the whole list.
      if (isHiddenNameSender) {
        for (const message of forwardMessages) resendAsOwn(message, { roomID, comment, isHiddenLabel, options });
      } else if (chat.hasPersonalChat()) {
        this.sendMessageForPersonalChat(forwardMessages, options);
      } else {
        unsentMessages.forward(forwardMessages.map((message) => buildForward(roomID, message)));
      }
    }
  }

  private share({ text, targets }: Content): void {
    for (const chat of targets) sendAlong('contact', { roomID: chat.roomID ?? '', ...text });
  }
}
