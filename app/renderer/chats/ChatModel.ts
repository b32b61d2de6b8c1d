/*
 * Reads one chat by its `roomID` and takes the first entry of the answered list as its attributes.
 */
import { BaseModel, type Envelope, safePath } from '../connection/rest';

/** One chat, fetched by its `roomID`. */
export class ChatModel extends BaseModel {
  url = (): string => safePath`/user/history/chat/${this.get('roomID')}`;

  /**
   * A missing or empty list gives `{}`, which changes no attribute.
   */
  parse(answer: Partial<Envelope<{ list?: object[] }>> | undefined): object {
    return answer?.data?.list?.[0] ?? {};
  }
}
