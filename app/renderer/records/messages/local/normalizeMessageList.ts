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

/** No day is shorter. */
const SHORTEST_DAY_MS = 23 * 60 * MINUTE_MS;

/** When the day of each message began. Most are of the same one as their neighbour, and need no calendar. */
function daysOf(messages: readonly LocalMessage[]): number[] {
  let day = Number.NaN;
  return messages.map(({ created }) => {
    const isSameDay = created >= day && created < day + SHORTEST_DAY_MS;
    if (!isSameDay) day = new Date(created).setHours(0, 0, 0, 0);
    return day;
  });
}

/** The last item of each message: whoever draws it can tell by its identity that nothing has changed. */
const lastItems = new WeakMap<LocalMessage, MessageListItem<unknown>>();

function itemOf<Context>(message: LocalMessage, date: number, messageContext: Context): MessageListItem<Context> {
  const last = lastItems.get(message);
  if (last && 'message' in last && last.date === date && last.messageContext === messageContext) {
    return last as MessageListItem<Context>;
  }
  const item = { type: MESSAGE_LIST_ITEM_TYPE.MESSAGE, key: message._id, date, message, messageContext };
  lastItems.set(message, item);
  return item;
}

/** The rows of a list, oldest first: a date opens each day, and each message learns its place in its sender's run. */
export function normalizeMessageList<Context>(
  messages: readonly LocalMessage[],
  getContext: (isFirstOfRun: boolean, isLastOfRun: boolean, message: LocalMessage) => Context,
): MessageListItem<Context>[] {
  const days = daysOf(messages);
  const areOneRun = (index: number): boolean => {
    const [one, next] = [messages[index - 1], messages[index]];
    if (!one?.userID || one.userID !== next?.userID || days[index - 1] !== days[index]) return false;
    return Math.trunc(Math.abs(next.created - one.created) / MINUTE_MS) <= TIME_EXCEEDED_GAP;
  };

  const items: MessageListItem<Context>[] = [];
  let openDate: number | undefined;
  let isFirst = true;
  for (const [index, message] of messages.entries()) {
    const day = days[index] ?? Number.NaN;
    // A broken record may have no time. It stays in the open day, so that no day is opened twice.
    const date = Number.isNaN(day) ? (openDate ?? 0) : day;
    if (date !== openDate) items.push({ type: MESSAGE_LIST_ITEM_TYPE.DATE, key: date, date });
    openDate = date;
    const isLast = !areOneRun(index + 1);
    items.push(itemOf(message, date, getContext(isFirst, isLast, message)));
    isFirst = isLast;
  }
  return items;
}
