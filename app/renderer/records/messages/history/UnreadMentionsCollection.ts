import type Backbone from 'backbone';
import { type RequestHandle, safePath, UNTIL_ANSWERED } from '../../../connection/rest';
import { listOfAnswer, OwningCollection } from '../../living';
import { MessageModel } from '../model/MessageModel';

/** The unread messages of one chat that call on the user. */
export class UnreadMentionsCollection extends OwningCollection<MessageModel> {
  override model = MessageModel;
  readonly roomID: string;
  private request?: RequestHandle;

  constructor(_messages: null | undefined | [], { roomID }: { roomID: string }) {
    super();
    this.roomID = roomID;
  }

  override url = (): string => safePath`/message/${this.roomID}/unreadmentions`;

  override parse(answer: unknown): Record<string, unknown>[] {
    return listOfAnswer(answer).filter(({ _id }) => _id);
  }

  /** Takes the place of the request under way, whose answer would be the older one. */
  override fetch(options?: Backbone.CollectionFetchOptions): JQueryXHR {
    this.request?.abort();
    const request = super.fetch({ ...UNTIL_ANSWERED, ...options });
    this.request = request as unknown as RequestHandle;
    return request;
  }

  override release(): void {
    this.request?.abort();
    super.release();
  }
}
