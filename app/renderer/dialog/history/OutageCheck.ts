import { type RequestHandle, safePath } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { type HistoryRow, isLocalCopy, type MessageRecord, type MessagesCollection } from '../../records/messages';
import { allRows } from '../scrolling/places';

/**
 * Nobody tells of what was deleted or edited while the line was down. So the rows from before an outage are
 * compared with the server's when they come into sight, a page at a time.
 */
export class OutageCheck {
  private doubted = new Set<HistoryRow>();
  private request?: RequestHandle;

  constructor(
    private readonly history: MessagesCollection,
    private readonly onChecked: () => void,
  ) {}

  doubtAll(): void {
    this.stop();
    this.doubted = new Set(allRows(this.history).filter(({ attributes }) => !isLocalCopy(attributes)));
  }

  check(rowsInSight: HistoryRow[]): void {
    const row = this.request ? undefined : rowsInSight.find((each) => this.doubted.has(each));
    if (!row) return;
    const { history } = this;
    const id = String(row.attributes._id);
    // After a failure the request stays noted: the rows are as they were, and the next outage asks again.
    const request = history.sync('read', history, {
      url: safePath`/message/list/${history.roomID}/${id}/around?size=${String(history.size)}`,
      success: (answer: unknown) => {
        const { messages } = asRecord(asRecord(answer).data);
        if (this.request !== request || !Array.isArray(messages)) return;
        this.request = undefined;
        this.compare(row, messages.map(asRecord));
        this.onChecked();
      },
    }) as unknown as RequestHandle;
    this.request = request;
  }

  stop(): void {
    this.request?.abort();
    this.request = undefined;
    this.doubted.clear();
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
