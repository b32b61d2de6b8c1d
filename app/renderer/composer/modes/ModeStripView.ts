/*
 * Turns the composer's intent into at most one strip and draws it. stripOf picks the mode that
 * counts and describes it as plain data, the template builds the frame from that, and a strip that
 * quotes a message gets the message drawn into the frame's slot as a second step. The view keeps
 * no copy of the intent: render reads the state afresh, so a change shows only once it is rendered
 * again.
 */
import { SafeMarkup } from '../../../ui/icon';
import { keepFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { applyFormatting, beginningOf } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { MediaMessageView } from '../../media';
import {
  repliedContactTemplate,
  repliedDocumentTemplate,
  repliedLocationTemplate,
  repliedStickerTemplate,
  repliedTextTemplate,
  showStickerFallback,
} from '../../messages';
import { MESSAGE_TYPE, MessageModel } from '../../records/messages';
import { composerText } from '../composerTexts';
import type { ComposerState } from './ComposerState';
import { KEYBOARD_TYPES } from './keyboardTypes';
import template from './ModeStripView.hbs';
import { forwardedAuthors, forwardText, shareHeader } from './stripTexts';
import './ModeStripView.css';

interface Strip {
  kind: string;
  icon: string;
  closeClass: string;
  title?: string;
  line?: string;
  /** Shown in place of title and line. */
  quoted?: MessageModel;
  slotClass?: string;
  optionsLabel?: string;
}

/**
 * Types without an entry fall back to the text template in renderMessage. Files never get as far
 * as this lookup.
 */
const QUOTE_TEMPLATES = new Map<unknown, typeof repliedTextTemplate>([
  [MESSAGE_TYPE.LOCATION, repliedLocationTemplate],
  [MESSAGE_TYPE.CONTACT, repliedContactTemplate],
  [MESSAGE_TYPE.STICKER, repliedStickerTemplate],
  [MESSAGE_TYPE.NERLODOCUMENT, repliedDocumentTemplate],
]);

/**
 * A single message that has come to this chat is quoted itself. With [a, b], or while the keyboard
 * type is not FORWARD, authors and text are summed up in title and line instead.
 */
function forwardStrip({ intent, keyboardType, chat }: ComposerState): Strip {
  const isHere = keyboardType === KEYBOARD_TYPES.FORWARD;
  const [first, second] = intent.forwardMessages;
  return {
    kind: 'forward',
    icon: 'forward',
    closeClass: 'js-close-forward',
    ...(isHere && !second
      ? { quoted: first, slotClass: 'keyboard-message-preview__message--forwarded-message' }
      : { title: forwardedAuthors(intent), line: forwardText(intent) }),
    ...(isHere && !chat.hasPersonalChat() && { optionsLabel: composerText('forward-options') }),
  };
}

/**
 * Several intents can be held at once, so the order decides: with a forward waiting beneath an
 * edit, only the edit shows.
 */
function stripOf(state: ComposerState): Strip | undefined {
  const { edit, isNext, contact, forwardMessages, replyMessage } = state.intent;
  if (edit) {
    // When the text yields nothing to show, the name of the file type fills the line.
    const line = beginningOf(edit.getMessage()) || edit.getTypeFileName();
    return {
      kind: 'edit',
      icon: 'edit',
      closeClass: 'js-close-edit',
      title: localizationManager.get('edit-message'),
      line,
    };
  }
  // Past this point a held contact, forward or reply would show, so isNext without an edit leaves
  // the strip empty whatever else waits.
  if (isNext) return undefined;
  if (contact) {
    const title = shareHeader(state.intent);
    return { kind: 'share', icon: 'forward', closeClass: 'js-close-share', title, line: contact.name };
  }
  if (forwardMessages.length > 0) return forwardStrip(state);
  const slotClass = 'keyboard-message-preview__message--replied';
  return (
    replyMessage && { kind: 'reply', icon: 'reply', closeClass: 'js-close-reply', quoted: replyMessage, slotClass }
  );
}

/** Above the field: the message that is answered, edited or forwarded, or the contact that is shared. */
@View()
export class ModeStripView extends BaseView<undefined, { state: ComposerState }> {
  render(): this {
    const strip = stripOf(this.options.state);
    this.removeSubviews();
    keepFocus(this.el, () => this.$el.html(strip ? template(strip) : ''));
    // The slot is looked up in the element, so the frame has to be in place first.
    if (strip?.quoted) this.renderMessage(this.asItWillLeave(strip.quoted));
    return this;
  }

  /** A record of this drawing's own, without the sender and the caption that a forward hides. */
  private asItWillLeave({ attributes }: MessageModel): MessageModel {
    const { intent } = this.options.state;
    // Later spreads win over the attributes, and a flag that is off adds nothing. The entities go
    // together with the caption they describe, because the file name takes its place.
    const shown = new MessageModel({
      ...attributes,
      ...(intent.isHiddenNameSender && { user: { name: forwardedAuthors(intent) } }),
      ...(intent.isHiddenLabel && { message: attributes.file?.file?.originalName, entities: [] }),
    });
    shown.release();
    return shown;
  }

  private renderMessage(model: MessageModel): void {
    const data = model.toJSON();
    const $slot = this.$('.js-strip-text');
    if (data.type === MESSAGE_TYPE.FILE) {
      const chatModel = this.options.state.chat;
      const media = new MediaMessageView({ model, chatModel, mediaType: data.messageMediaType, isReplied: true });
      // Registered so that removeSubviews in the next render takes it away.
      this.registerSubview('media', media);
      $slot.empty().append(media.render().el);
    } else {
      const { entities, name, type } = data;
      const message = beginningOf(data.message);
      // Only text messages pass through formatting and arrive as markup; other types hand over a
      // plain string. Formatting gets a copy of the entity list, so the message's own list stays
      // as it is.
      const quote = (QUOTE_TEMPLATES.get(type) ?? repliedTextTemplate)({
        replied: data,
        repliedMessageData: data,
        repliedUserName: name,
        repliedMessage:
          type === MESSAGE_TYPE.TEXT ? new SafeMarkup(applyFormatting(message, [...(entities ?? [])])) : message,
      });
      showStickerFallback($slot.html(quote)[0] as HTMLElement);
    }
  }
}
