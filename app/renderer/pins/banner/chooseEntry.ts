import type { PinTarget } from './MessagePinStore';

interface Situation<Entry> {
  /** Newest first. */
  entries: Entry[];
  hasMore: boolean;
  target: PinTarget | null;
  shownId?: string;
}

/** What the bar shows. While the entry that it is after lies on a later page, it stays where it is. */
export function chooseEntry<Entry extends { _id: string }>({ entries, hasMore, target, shownId }: Situation<Entry>) {
  const stay = entries.find(({ _id }) => _id === shownId) ?? entries[0];
  if (!target) return { entry: stay, needsMore: false };

  const place = entries.findIndex(({ _id }) => _id === target.messageId);
  const wanted = place < 0 ? undefined : entries[place + Number(target.showNext)];
  if (wanted) return { entry: wanted, needsMore: false };
  const startsOver = place >= 0 && target.isRecursive && !hasMore;
  return { entry: startsOver ? entries[0] : stay, needsMore: hasMore };
}
