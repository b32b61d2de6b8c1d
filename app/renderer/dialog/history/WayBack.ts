import { attention } from '../../core/attention';
import { isLocalCopy, type MessageRecord } from '../../records/messages';
import type { OpenChat } from '../OpenChat';
import { allRows, findPlace, isHistoryRow } from '../scrolling/places';
import type { Goal } from '../scrolling/ScrollPosition';

/**
 * Who stands at the end of the history would overlook what comes below the view during an outage, or while they look
 * away. This knows what they have seen, and leads them to the first message after it.
 */
export class WayBack {
  /** When the newest row came that they have seen. */
  private seenUntil?: number;

  constructor(private readonly chat: OpenChat) {}

  /** As long as they stand at the end, whatever has come below it. */
  get isNoted(): boolean {
    return this.seenUntil !== undefined;
  }

  /** By the rows: the history's own newest id knows nothing of what has come since its last page. */
  note(): void {
    this.seenUntil ??= allRows(this.chat.collection).findLast(
      ({ attributes }) => !isLocalCopy(attributes),
    )?.attributes.created;
  }

  /** They have gone elsewhere, or have everything in view. */
  forget(): void {
    this.seenUntil = undefined;
  }

  /** Nothing while they look away, or when what they have missed may still have to be loaded. */
  take(isAllLoaded: boolean): Goal | undefined {
    if (!this.seenUntil || !attention.isPageInSight) return undefined;
    const { chatModel, collection } = this.chat;
    const readElsewhere = collection.findMessageById(chatModel.get('lastReadMessageId'))?.attributes;
    const seenUntil = Math.max(this.seenUntil, readElsewhere?.created ?? 0);
    const isMissed = ({ created = 0, ...record }: MessageRecord) => created > seenUntil && !isLocalCopy(record);
    const place = findPlace(collection, (row) => isHistoryRow(row) && isMissed(row.attributes));
    if (!place && !isAllLoaded) return undefined;
    this.forget();
    return { place, block: 'center' };
  }
}
