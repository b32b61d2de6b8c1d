import { ask } from '../../core/alerts';
import { copyToClipBoard } from '../../core/helpers';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { type MessageAttributes, MessageModel } from '../../records/messages';

const texts = createI18nModule({ title: { ru: 'Не отправлено', en: 'Not sent' } });

function wordsOf(copy: MessageAttributes): string {
  const message = new MessageModel(copy);
  message.release();
  return message.getMessage() || copy.file?.file?.originalName || message.getTypeFileName();
}

/** Their chat has gone and takes them along. Here their writer sees the words once more, and may keep them. */
export async function tellLost(roomID: string, copies: MessageAttributes[]): Promise<void> {
  const words = copies.map(wordsOf).join('\n');
  const wantsCopy = await ask({
    title: texts().t('title'),
    subtitle: localizationManager.get('chat-is-gone'),
    message: words,
    answers: [{ title: localizationManager.get('dialog-context-menu-copy') }],
    cancelBtn: localizationManager.get('close'),
    topic: `lost ${roomID}`,
  });
  if (wantsCopy) copyToClipBoard(words);
}
