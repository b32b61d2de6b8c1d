import { asRecord } from '../../connection/session';
import { beginningOf, escapeHtml } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { type ChatMessage, type Draft, lastMessagePreview, toLastMessage } from '../../records/chats';
import { rowTexts } from './rowTexts';

const wordsOf = (message: ChatMessage) => lastMessagePreview(toLastMessage(message), false).lastMessageText;

/** The markup of a draft's line. A reply or a forward to which nothing is written is named by what it answers or holds. */
export function draftLine({ message, repliedMessage, repliedMessageId, ...draft }: Draft): string {
  if (message?.trim()) return escapeHtml(beginningOf(message));
  const { t } = rowTexts();
  // The server may give the ids alone.
  const forwarded = [draft.forwardMessage ?? []].flat();
  const count = Math.max(forwarded.length, [draft.forwardMessageId ?? []].flat().length);
  const [kind, record] =
    count > 0 ? (['draft-forward', forwarded[0]] as const) : (['draft-reply', repliedMessage] as const);
  if (count === 0 && !repliedMessage && !repliedMessageId) return '';
  const words =
    count > 1 ? `${count} ${localizationManager.getPluralisation('message-plural', count)}` : wordsOf(asRecord(record));
  return words ? `${t(kind)}: ${words}` : t(kind);
}
