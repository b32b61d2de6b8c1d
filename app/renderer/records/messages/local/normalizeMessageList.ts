import type { LocalMessage } from './LocalMessage';
import { MESSAGE_LIST_ITEM_TYPE, TIME_EXCEEDED_GAP } from './listConstants';

const MINUTE_MS = 60_000;

export type MessageListItem<Context> =
  | { type: typeof MESSAGE_LIST_ITEM_TYPE.DATE; key: number; date: number }
  | {
      type: typeof MESSAGE_LIST_ITEM_TYPE.MESSAGE;
      key: string;
      date: number;
      message: LocalMessage;
      messageContext: Context;
    };

const dayOf = ({ created }: LocalMessage) => new Date(created).setHours(0, 0, 0, 0);

function areOneRun(one: LocalMessage | undefined, next: LocalMessage | undefined): boolean {
  if (!one?.userID || one.userID !== next?.userID || dayOf(one) !== dayOf(next)) return false;
  return Math.trunc(Math.abs(next.created - one.created) / MINUTE_MS) <= TIME_EXCEEDED_GAP;
}

/** The rows of a list, oldest first: a date opens each day, and each message learns its place in its sender's run. */
export function normalizeMessageList<Context>(
  messages: readonly LocalMessage[],
  getContext: (isFirstOfRun: boolean, isLastOfRun: boolean, message: LocalMessage) => Context,
): MessageListItem<Context>[] {
  const items: MessageListItem<Context>[] = [];
  for (const [index, message] of messages.entries()) {
    const openDate = items.at(-1)?.date;
    // A broken record may have no time. It stays in the open day, so that no day is opened twice.
    const date = Number.isNaN(dayOf(message)) ? (openDate ?? 0) : dayOf(message);
    if (date !== openDate) items.push({ type: MESSAGE_LIST_ITEM_TYPE.DATE, key: date, date });
    const isFirst = !areOneRun(messages[index - 1], message);
    const messageContext = getContext(isFirst, !areOneRun(message, messages[index + 1]), message);
    items.push({ type: MESSAGE_LIST_ITEM_TYPE.MESSAGE, key: message._id, date, message, messageContext });
  }
  return items;
}
