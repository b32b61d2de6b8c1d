import { offlineManager } from '../../connection/offline';
import { type RequestFailure, type RequestHandle, safePath } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { RetryTimer } from '../../connection/socket';
import { type HistoryRow, isLocalCopy, type MessageRecord, type MessagesCollection } from '../../records/messages';
import { allRows } from '../scrolling/places';
import { isClosed } from './Pager';

/**
 * Nobody tells of what was deleted or edited while the line was down. So the rows from before an outage are
 * compared with the server's, a page at a time: at once when they are in sight, and the others one page a second.
 */
export class OutageCheck {
  private doubted = new Set<HistoryRow>();
  /** Stays noted after a failure, until it is time to ask again. */
  private request?: RequestHandle;
  private readonly pauses = new RetryTimer();

  constructor(
    private readonly history: MessagesCollection,
    private readonly onChecked: () => void,
  ) {}

  doubtAll(): void {
    this.stop();
    const doubt = () => {
      this.doubted = new Set(allRows(this.history).filter(({ attributes }) => !isLocalCopy(attributes)));
    };
    doubt();
    // The page that is on its way may have left the server before the outage had ended.
    this.history.repeatAfterPage(doubt);
  }

  check(rowsInSight: HistoryRow[]): void {
    if (this.request || this.doubted.size === 0) return;
    const row = rowsInSight.find((each) => this.doubted.has(each));
    if (row) this.ask(row);
    else if (!this.pauses.isPending) this.pauses.schedule(() => this.askBeyondSight());
  }

  stop(): void {
    const { request } = this;
    this.request = undefined;
    request?.abort();
    this.pauses.reset();
    this.doubted.clear();
  }

  /** From the newest up. What a jump has replaced is left out. */
  private askBeyondSight(): void {
    const rows = allRows(this.history).filter((row) => this.doubted.has(row));
    // The page holds as many on either side.
    const row = rows.at(-this.history.size / 2) ?? rows[0];
    if (row) this.ask(row);
    else this.doubted.clear();
  }

  private ask(row: HistoryRow): void {
    const { history } = this;
    this.pauses.cancel();
    const id = String(row.attributes._id);
    const request = history.sync('read', history, {
      url: safePath`/message/list/${history.roomID}/${id}/around?size=${String(history.size)}`,
      success: (answer: unknown) => {
        const { messages } = asRecord(asRecord(answer).data);
        if (this.request !== request || !Array.isArray(messages)) return;
        this.request = undefined;
        this.pauses.reset();
        this.compare(row, messages.map(asRecord));
        this.onChecked();
      },
      error: (failure: RequestFailure) => {
        if (this.request !== request || isClosed(failure) || offlineManager.showStatus) return;
        this.pauses.schedule(() => {
          this.request = undefined;
          this.onChecked();
        });
      },
    }) as unknown as RequestHandle;
    this.request = request;
  }

  private compare(asked: HistoryRow, records: MessageRecord[]): void {
    const [from, to] = [Number(records[0]?.created), Number(records.at(-1)?.created)];
    const served = new Map(records.map((record) => [record._id, record]));
    for (const row of this.doubted) {
      const { _id = '', created = 0, lastUpdated = 0 } = row.attributes;
      const record = served.get(_id);
      if (!record && row !== asked && !(created > from && created < to)) continue;
      this.doubted.delete(row);
      if (!record) this.history.handleMessageDeleted(_id);
      // An edit may have overtaken the answer.
      else if (row.collection && (record.lastUpdated ?? 0) >= lastUpdated) row.merge(record);
    }
  }
}
