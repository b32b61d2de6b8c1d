import { queryClient } from '../../connection/query';
import {
  type MessagePinnedShort,
  type MessageRecord,
  SHORT_PINNED_MESSAGE_PAGE_SIZE,
  safeTransform,
  transformFlatMessagesToPages,
} from '../../records/messages';
import { CachedPinList } from '../lists/CachedPinList';
import { fetchIfPinned } from '../lists/fetchIfPinned';
import { pinnedMessageQueries } from '../lists/pinnedMessageQueries';
import { MessagePinStore, type PinTarget } from './MessagePinStore';

/** Every reader takes the total from the first page, so a list without pins keeps one. */
const DEFAULT_PAGE = { list: [], totalCount: 0, page: 1, size: SHORT_PINNED_MESSAGE_PAGE_SIZE };

/** A caption that was edited away comes as an empty text, which would hide the name of the kind. */
const toEntry = (record: MessageRecord, serial: number) =>
  safeTransform({ ...record, message: record.message || undefined, serial });

const targetOn = ({ _id }: MessagePinnedShort, showNext = false) => ({ messageId: _id, showNext, isRecursive: false });

/** The bar's list. It also says where the bar goes after a change. */
export class ShortPinList extends CachedPinList<MessagePinnedShort> {
  readonly handlerPrefix = '';
  protected readonly queryKey = pinnedMessageQueries.getPinnedMessages(this.roomId).queryKey;

  handlePinned(ids: string[]): void {
    this.changeAndFollow(async () => {
      await this.add(ids, (id) => this.fetchEntry(id));
      const [newest] = this.entries;
      return newest && ids.includes(newest._id) ? targetOn(newest) : undefined;
    });
  }

  handleUnpinned(ids: string[]): void {
    this.changeAndFollow(async () => {
      await this.remove(ids);
      const { pinnedMessage: shown, targetMessage } = MessagePinStore.getState();
      if (!shown) return undefined;
      if (!ids.includes(shown._id)) return ids.includes(targetMessage?.messageId ?? '') ? targetOn(shown) : undefined;
      const older = this.entries.find(({ created }) => created < shown.created);
      const last = this.entries.at(-1);
      return older ? targetOn(older) : last && targetOn(last, this.hasMore);
    });
  }

  handleUnpinnedAll(): void {
    this.changeAndFollow(async () => void this.write([], 0));
  }

  protected readPage(page: number) {
    return queryClient.fetchQuery(pinnedMessageQueries.getPinnedMessagesSinglePage(this.roomId, page));
  }

  /** Numbers go by place: the one that a single entry comes with may already count a later pin. */
  protected toPages(entries: MessagePinnedShort[], total: number) {
    const numbered = entries.map((entry, place) =>
      entry.serial === total - place ? entry : { ...entry, serial: total - place },
    );
    return total > 0 ? transformFlatMessagesToPages(numbered, total) : [DEFAULT_PAGE];
  }

  protected edited({ serial }: MessagePinnedShort, record: MessageRecord): MessagePinnedShort {
    return toEntry(record, serial);
  }

  /** A drawer that has its list asks for the whole message, and its answer does for both. */
  private async fetchEntry(id: string): Promise<MessagePinnedShort | undefined> {
    if (!queryClient.getQueryData(pinnedMessageQueries.getFullPinnedMessages(this.roomId).queryKey)) {
      return queryClient.fetchQuery({ ...pinnedMessageQueries.getSinglePinnedMessage(id), retry: false });
    }
    const message = await fetchIfPinned(id);
    return message && toEntry(message.originMessage, 0);
  }

  private changeAndFollow(change: () => Promise<PinTarget | undefined>): void {
    const { setUpdateDisabled, setTargetMessage } = MessagePinStore.getState();
    const isOnBar = () => MessagePinStore.getState().chatId === this.roomId;
    void this.inTurn(async () => {
      if (!isOnBar()) return;
      setUpdateDisabled(true);
      try {
        const target = await change();
        if (target) setTargetMessage(this.roomId, target);
      } finally {
        if (isOnBar()) setUpdateDisabled(false);
      }
    });
  }
}
