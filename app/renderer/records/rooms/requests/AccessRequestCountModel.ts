import type Backbone from 'backbone';
import { BaseModel, safePath, UNTIL_ANSWERED } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { getChatIdFromRoomID } from '../../../core/helpers';
import { LivingRecords } from '../../living';

interface RequestCount {
  roomID: string;
  /** Absent until the server has told it. */
  count?: number;
}

/** By `roomID`. */
export const livingRequestCounts = new LivingRecords<AccessRequestCountModel>();

/** How many people wait to be admitted to one room. */
export class AccessRequestCountModel extends BaseModel<RequestCount> {
  readonly roomID: string;
  private request?: JQueryXHR;
  /** An event has told the count since it was asked for, so the answer may be older. */
  private isAnswerOvertaken = false;

  constructor(attributes: RequestCount) {
    super(attributes);
    this.roomID = attributes.roomID;
    livingRequestCounts.file(this, this.roomID);
  }

  override url = (): string =>
    `${this.apiRoot}${safePath`/request/room/${getChatIdFromRoomID(this.roomID) ?? ''}/count`}`;

  override parse(answer: unknown): Partial<RequestCount> {
    return this.isAnswerOvertaken ? {} : asRecord(asRecord(answer).data);
  }

  takeAnnouncedCount(count: number): void {
    this.isAnswerOvertaken = true;
    this.set({ count });
  }

  override fetch(options?: Backbone.ModelFetchOptions): JQueryXHR {
    this.request?.abort();
    this.isAnswerOvertaken = false;
    this.request = super.fetch({ ...UNTIL_ANSWERED, ...options });
    return this.request;
  }

  /** A counter is nothing that the server could delete. */
  override destroy(options?: Backbone.ModelDestroyOptions): false {
    this.release();
    this.trigger('destroy', this, this.collection, options);
    return false;
  }

  release(): void {
    livingRequestCounts.drop(this);
    this.request?.abort();
    this.stopListening();
  }
}
