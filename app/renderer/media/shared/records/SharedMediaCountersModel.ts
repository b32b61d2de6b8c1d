import _ from 'underscore';
import { BaseModel, type RequestHandle, safePath, UNTIL_ANSWERED } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../../core/bus';
import { isLocalCopy, type MessageRecord } from '../../../records/messages';
import { kindsOfMessage, type MediaKind } from '../mediaKinds';

const BURST_MS = 100;

type Counts = Partial<Record<`${MediaKind['name']}Count`, number>>;

/** How much of each kind a chat holds. A count is absent until the server has named it. */
export class SharedMediaCountersModel extends BaseModel<Counts> {
  private request?: RequestHandle;
  private readonly countedIds = new Set<unknown>();
  private readonly reloadSoon = _.debounce(() => this.reload(), BURST_MS);

  constructor(private readonly roomID: string) {
    super();
    this.listenTo(eventBus, APP_EVENTS.NEW_MESSAGE, this.count);
    // A deletion does not say whether its message held a link, nor does an edit.
    this.listenTo(eventBus, APP_EVENTS.DELETE_MESSAGE, (deletion) => {
      if ((deletion.roomID ?? roomID) === roomID) this.reloadSoon();
    });
    this.listenTo(eventBus, APP_EVENTS.UPDATE_MESSAGE, (message) => {
      if (message.roomID === roomID && !isLocalCopy(message)) this.reloadSoon();
    });
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, this.reloadSoon);
  }

  url = (): string => safePath`/user/media/counters/${this.roomID}`;

  parse(answer: unknown): Counts {
    return _.pick(asRecord(asRecord(answer).data), Number.isInteger);
  }

  reload(): void {
    this.request?.abort();
    this.request = this.fetch(UNTIL_ANSWERED) as unknown as RequestHandle;
  }

  release(): void {
    this.request?.abort();
    this.reloadSoon.cancel();
    this.stopListening();
  }

  private count(message: MessageRecord): void {
    if (message.roomID !== this.roomID || isLocalCopy(message) || this.countedIds.has(message._id)) return;
    for (const { name } of kindsOfMessage(message)) {
      this.countedIds.add(message._id);
      const count = this.get(`${name}Count`);
      // An answer that is on its way may hold this message or not.
      if (count === undefined || this.request?.hasEnded === false) this.reloadSoon();
      else this.set(`${name}Count`, count + 1);
    }
  }
}
