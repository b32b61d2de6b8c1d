import { BaseCollection, type RequestHandle, type RequestRecord } from '../../connection/rest';
import { listOfAnswer } from '../../records/living';
import { ConferenceModel } from './ConferenceModel';
import type { ConferenceAttributes } from './records';

/** What the current call knows better than the server's list, which takes every call for one that is being talked. */
const OWN_TO_CURRENT_CALL = ['status', 'direction', 'veskoConfId', 'participantToken', 'callStarted'] as const;

/** What has changed since `before`, when the list was asked for, is newer than the list: a recording, or a move. */
function withoutOutdated(entry: ConferenceAttributes, before: object, { attributes }: ConferenceModel) {
  const isUnchanged = (name: string) => Reflect.get(before, name) === Reflect.get(attributes, name);
  return Object.fromEntries(Object.entries(entry).filter(([name]) => isUnchanged(name)));
}

type Waiting = Pick<RequestRecord, 'onLost'>;

interface Options {
  /** The call that the user places, hears ringing or is in. */
  currentCall?(): ConferenceModel | null;
}

/**
 * The conferences that run in the user's rooms, theirs or not. A fetch drops what has ended unheard, raising "expire"
 * with each such record first, and brings nothing back that has ended since it was asked.
 */
export class ConferenceCollection extends BaseCollection<ConferenceModel> {
  declare private currentCall: () => ConferenceModel | null;
  declare private endedMeanwhile: Set<unknown>[];

  constructor(conferences?: ConferenceModel[], { currentCall = () => null }: Options = {}) {
    super(conferences, { model: ConferenceModel });
    this.currentCall = currentCall;
    this.endedMeanwhile = [];
    this.on('destroy', ({ id }: ConferenceModel) => {
      for (const ended of this.endedMeanwhile) ended.add(id);
    });
  }

  override url = () => '/conference';

  override fetch(options?: Waiting): JQueryXHR {
    return this.load(options) as unknown as JQueryXHR;
  }

  private async load(options: Waiting = {}): Promise<void> {
    const known = [...this.models];
    const current = this.currentCall();
    const before = { ...current?.attributes };
    const ended = new Set<unknown>();
    this.endedMeanwhile.push(ended);
    try {
      const answer = await (this.sync('read', this, options) as unknown as RequestHandle);
      const listed = (listOfAnswer(answer) as ConferenceAttributes[])
        .filter(({ _id }) => _id && !ended.has(_id))
        .map((entry) => (current && entry._id === current.id ? withoutOutdated(entry, before, current) : entry));
      this.takeOver(listed, known);
    } finally {
      this.endedMeanwhile = this.endedMeanwhile.filter((other) => other !== ended);
    }
  }

  private takeOver(listed: ConferenceAttributes[], known: ConferenceModel[]): void {
    const ids = new Set(listed.map(({ _id }) => _id));
    for (const conference of known) {
      if (ids.has(conference.id as string) || !this.has(conference)) continue;
      this.trigger('expire', conference);
      conference.destroy();
    }
    const current = this.currentCall();
    const state = current && { ...current.attributes };
    this.set(listed, { parse: true, remove: false });
    if (!current || !state || !ids.has(current.id as string)) return;
    current.set(Object.fromEntries(OWN_TO_CURRENT_CALL.map((name) => [name, state[name]])));
  }
}
