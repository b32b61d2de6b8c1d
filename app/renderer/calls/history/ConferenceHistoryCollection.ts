import { offlineManager } from '../../connection/offline';
import { safePath, UNTIL_ANSWERED } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { MESSAGE_RENDER_DIRECTION } from '../../core/consts';
import { missedCounters } from '../../records/chats';
import { PagedCollection } from '../../records/living';
import { type ConferenceHistoryAttributes, ConferenceHistoryItemModel } from './ConferenceHistoryItemModel';

const { APPEND: NEW, PREPEND: OLD } = MESSAGE_RENDER_DIRECTION;

/** The calls of one chat, read from the newest back. The cursor moves only with a page that has come. */
export class ConferenceHistoryCollection extends PagedCollection<ConferenceHistoryItemModel> {
  model = ConferenceHistoryItemModel;
  /** The oldest call that is loaded; 0 before the first page. */
  lastConferenceId: string | 0 = 0;
  isReachedToEnd = false;

  constructor(readonly roomID: string) {
    super();
  }

  url = (): string => safePath`/user/conference/list/${this.roomID}/${String(this.lastConferenceId)}/${this.direction}`;

  modelId({ _id }: ConferenceHistoryAttributes): string | undefined {
    return _id;
  }

  get direction(): typeof NEW | typeof OLD {
    return this.lastConferenceId === 0 ? NEW : OLD;
  }

  /** The next older page. One that has failed is asked for again. */
  fetchNextPage(): void {
    if (this.isFetching || this.isReachedToEnd) return;
    const { direction } = this;
    this.fetch({
      ...{ remove: false, direction, failed: offlineManager.handleDialog },
      success: (_calls, answer) => {
        this.isReachedToEnd = callsOf(answer).length === 0;
      },
    });
  }

  /** The newest calls, and more until one that began by then has come. */
  async fetchBackTo(created: number): Promise<void> {
    let count: number;
    do {
      count = this.length;
      await this.fetch({ ...UNTIL_ANSWERED, remove: false });
    } while (this.length > count && Number(this.get(String(this.lastConferenceId))?.get('created')) > created);
  }

  /** A "new" page lists its calls oldest first, an "old" one newest first. */
  parse(answer: unknown): object[] {
    const calls = callsOf(answer);
    const oldest = this.direction === NEW ? calls[0] : calls.at(-1);
    // From now on the server counts them as seen, and the sidebar's dot may still stand for one of them.
    if (this.direction === NEW) missedCounters.fetch();
    this.lastConferenceId = oldest?._id ?? this.lastConferenceId;
    return calls;
  }
}

function callsOf(answer: unknown): { _id: string }[] {
  const { conferences } = asRecord(asRecord(answer).data);
  return Array.isArray(conferences) ? conferences.filter((call) => asRecord(call)._id) : [];
}
