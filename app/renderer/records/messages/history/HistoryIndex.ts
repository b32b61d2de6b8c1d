import { LivingRecords } from '../../living';
import { isLocalCopy, type MessageRecord } from '../wire/MessageRecord';
import type { HistoryRow } from './MessageDayModel';

/** Every living row of one history, by `_id` and by `localID`. */
export class HistoryIndex {
  private readonly rowsById = new LivingRecords<HistoryRow>();
  private readonly rowsByLocalId = new LivingRecords<HistoryRow>();

  add(row: HistoryRow): void {
    const file = () => {
      this.rowsById.file(row, row.attributes._id);
      this.rowsByLocalId.file(row, row.attributes.localID);
    };
    file();
    row.on('changeId', file);
    row.once('release', () => {
      row.off('changeId', file);
      this.rowsById.drop(row);
      this.rowsByLocalId.drop(row);
    });
  }

  byId(id: unknown): HistoryRow | undefined {
    return this.rowsById.find(id)[0];
  }

  /** A local id is unique only to its sender. */
  byLocalId(localID: unknown): HistoryRow[] {
    return this.rowsByLocalId.find(localID);
  }

  /** The row of the same message, confirmed or not. Two confirmed ones stay two, whatever their local ids. */
  twinOf(record: MessageRecord): HistoryRow | undefined {
    const isTwin = ({ attributes }: HistoryRow) =>
      attributes.userID === record.userID && (isLocalCopy(attributes) || isLocalCopy(record));
    return this.byId(record._id) ?? this.byLocalId(record.localID).find(isTwin);
  }
}
