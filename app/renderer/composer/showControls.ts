/*
 * Derives a few flags from one state of the composer and writes them into elements found by class
 * name. Each class, property and text is set outright, on or off, so a second call with the same
 * state changes nothing and no earlier state has to be known. The message field only gets
 * attributes here, so what is typed in it stays.
 */
import { MAX_UPLOAD_FILES } from '../core/consts';
import { localizationManager } from '../core/i18n';
import type { ComposerState } from './modes/ComposerState';
import { replyMediaMessage } from './modes/stripTexts';

function showButton($button: JQuery, icon: string, isDisabled: boolean): void {
  $button.prop('disabled', isDisabled).children('svg').toggleClass(`svg-icon__${icon}--disable`, isDisabled);
}

/** Brings the lasting parts of the composer's markup in step with its state. */
export function showControls(
  $composer: JQuery,
  { intent, attachments, isBorrowed, replyTarget, targets, chat }: ComposerState,
): void {
  const hasReplyMedia = Boolean(replyTarget) && attachments.length > 0;
  // Files count one by one, but forwarded messages count as one, however many they are. Two files,
  // a reply and three forwarded messages give 2 + 1 + 1 = 4, and the bar shows from 2 on.
  const pendingCount = attachments.length + Number(intent.forwardMessages.length > 0) + Number(Boolean(replyTarget));
  $composer.toggleClass('dialog-keyboard__wrapper--with-attachments', attachments.length > 0);
  $composer.find('.dialog-keyboard__message-preview-wrapper').prop('hidden', isBorrowed);
  $composer.find('.js-pending-bar').prop('hidden', pendingCount < 2);
  $composer.find('.js-close-media').text(`${localizationManager.get('cancel-all')} (${pendingCount})`);
  $composer.find('.dialog-keyboard__message-preview--reply-media').prop('hidden', !hasReplyMedia);
  if (hasReplyMedia) $composer.find('.js-reply-media-text').text(replyMediaMessage(attachments.models));

  const isPicking = Boolean(intent.isPicking);
  // Holding exactly MAX_UPLOAD_FILES already counts as full.
  const takesNoFiles = isPicking || Boolean(intent.edit ?? intent.contact) || attachments.length >= MAX_UPLOAD_FILES;
  const $clip = $composer.find('.js-message-attachment');
  showButton(
    $clip.toggleClass('keyboard-panel__button--attachment--disable', takesNoFiles),
    'attachment',
    takesNoFiles,
  );
  showButton($composer.find('.js-stickers-btn'), 'stickers', isPicking || hasReplyMedia);

  // A comment may be written before the first chat is ticked.
  const canWrite = !chat.isReadOnlyChat() || targets.length > 0;
  $composer.find('.js-message-text').attr({ contenteditable: String(canWrite), 'aria-disabled': String(!canWrite) });
}
