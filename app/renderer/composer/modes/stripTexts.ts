/*
 * Builds the localized phrases for a forward, a shared contact and the media that go with a reply.
 * Numbers pass through one helper, so that a count and its plural form agree. How many chats were
 * chosen is added behind the forward and contact texts, and left out while none is allocated.
 */
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { MessageModel } from '../../records/messages';
import type { Intent } from './ComposerState';

/**
 * Functions instead of ready words, so that the language is asked at each call and not once at
 * import.
 */
const KIND_WORDS = new Map<unknown, () => string>([
  [CHAT_MEDIA_TYPES.PHOTO, () => localizationManager.getPluralisation('photo-plural', 1)],
  [CHAT_MEDIA_TYPES.AUDIO, () => localizationManager.getPluralisation('audiofile-plural', 1)],
  [CHAT_MEDIA_TYPES.VIDEO, () => localizationManager.get('keyboard-input-view-reply-video')],
]);

const counted = (count: number, key: string) => `${count} ${localizationManager.getPluralisation(key, count)}`;

function toChats(wordsKey: string, { chatsAllocated }: Intent): string {
  if (!chatsAllocated?.length) return '';
  return ` ${localizationManager.get(wordsKey)} ${counted(chatsAllocated.length, 'chat-plural')}`;
}

export function forwardText(intent: Intent): string {
  const { length } = intent.forwardMessages;
  return localizationManager.getPluralisationAndFormatting('will-be-forwarded', length, length) + toChats('to', intent);
}

/**
 * A message without a user name adds nothing, and the Set names the author of several messages
 * once.
 */
export function forwardedAuthors({ forwardMessages, isHiddenNameSender }: Intent): string {
  if (isHiddenNameSender) return localizationManager.get('forward-message-label');
  return [...new Set(forwardMessages.flatMap((message) => message.get('user')?.name ?? []))].join(', ');
}

export function shareHeader(intent: Intent): string {
  return localizationManager.get('contact') + toChats('will-be-forwarded-to', intent);
}

/** What goes along with a reply: "1 photo", "3 files". */
export function replyMediaMessage([first, ...others]: MessageModel[]): string {
  // One message of an unlisted type falls through to "1 file".
  const word = others.length === 0 && KIND_WORDS.get(first?.toJSON().messageMediaType)?.();
  return word ? `1 ${word}` : counted(others.length + 1, 'file-plural');
}
