import { BaseModel, safePath } from '../../connection/rest';
import { asRecord, loginUserManager } from '../../connection/session';
import { conferenceStatus } from '../../core/consts';
import { runningMs } from '../../records/calls';
import { conferenceOf } from '../../records/chats';
import { talkedMs } from '../talkedMs';
import { callLength } from './callLength';

interface CallPart {
  id?: string;
  started?: number;
  ended?: number;
  status?: number;
}

export interface ConferenceHistoryAttributes {
  _id?: string;
  created?: number;
  typeMedia?: number;
  userInitiate?: string;
  users?: CallPart[];
  /** Absent while anybody is still in the call. */
  ended?: number;
  chatID?: string;
  lastUpdate?: number;
  selected?: boolean;
}

/** One call of a chat, as the server keeps it for this user. */
export class ConferenceHistoryItemModel extends BaseModel<ConferenceHistoryAttributes> {
  url = (): string => safePath`/user/conference/${String(this.id)}`;

  preinitialize(): void {
    this.idAttribute = '_id';
  }

  parse(answer: unknown): ConferenceHistoryAttributes {
    const given = asRecord(answer);
    const record = asRecord(asRecord(given.data).data);
    return !given._id && record._id ? record : given;
  }

  /** Only takes the record out of its collections: the server has deleted it already. */
  destroy(): false {
    this.trigger('destroy', this, this.collection, {});
    return false;
  }

  /** The same that the list of the chats names. */
  get time(): number {
    const { lastUpdate, created = 0 } = this.attributes;
    return lastUpdate ?? created;
  }

  private runningMs(): number {
    const { chatID, created } = this.attributes;
    return runningMs(conferenceOf(chatID)?.attributes ?? { created });
  }

  /** What its row shows. */
  toJSON() {
    const { created = 0, typeMedia, userInitiate, users, ended: callEnd } = this.attributes;
    const me = loginUserManager.getUserId();
    const mine = Array.isArray(users) ? users.find((user) => user?.id === me) : undefined;
    const { started, ended, status } = mine ?? { started: undefined, ended: callEnd, status: undefined };
    return {
      ...{ created, typeMedia, started, ended, status },
      time: this.time,
      incoming: userInitiate !== me,
      duration: callLength(ended ? talkedMs({ started: mine ? started : created, ended }) : this.runningMs()),
      missed: status === conferenceStatus.missed,
    };
  }
}
