import { NEW_MESSAGE_BLOCK_TIME } from '../../core/consts';
import { formatFullDate } from '../../core/helpers';
import type { MessageModel } from '../../records/messages';

const nameOf = (message: MessageModel) => message.get('user')?.name ?? '';
const timeOf = (message: MessageModel) => Number(message.get('created'));

/** The selection as one text; empty when no message gives one. A message that gives none is left out. */
export async function selectionText(messages: MessageModel[]): Promise<string> {
  const texts = await Promise.all(messages.map((message) => message.getInfoForCopyMessage().catch(() => undefined)));
  if (messages.length === 1) return texts[0] ?? '';

  const hasOneSender = new Set(messages.map(nameOf)).size === 1;
  const entries = messages.map((message, index) => {
    const [text, before] = [texts[index], messages[index - 1]];
    if (text === undefined) return '';
    const goesOn = hasOneSender && before && Math.abs(timeOf(message) - timeOf(before)) <= NEW_MESSAGE_BLOCK_TIME;
    const header = goesOn ? '' : `${nameOf(message)}, [${formatFullDate(timeOf(message), 'LLL')}]`;
    return `${header}${text}\n\n`;
  });
  return entries.join('');
}
