/*
 * Keeps everybody who belongs to a conference sorted into groups, fills these from the server and
 * corrects them from events between the answers. A fetch goes through load(), sync() and parse()
 * to read(), which files the entries. Departures and media changes that come during a request are
 * applied at once, remembered, and applied again over the answer, which may be older. Joining,
 * leaving and changes of role move an entry from one group to another without replacing it. After
 * release() nothing is asked or read any more.
 */
import type Backbone from 'backbone';
import { BaseCollection, BaseModel, type RequestFailure, type RequestHandle, safePath } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { CONFERENCE_TYPES, DEMONSTRATION_ACTION_STATE, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { Model } from '../../core/mvc';
import type { Participant } from '../library';
import { ConferenceParticipantModel } from './ConferenceParticipantModel';
import { groupByRole, ROSTER_GROUPS, type RosterGroup, readRoster } from './rosterGroups';

/**
 * Asks for another format of the answer. sync() sends it only while `isNewParticipantAvailable`
 * holds.
 */
const NEW_FORMAT = { Accept: 'application/vnd.cordo.api-v1.0.1+json' };

type Group = Backbone.Collection<ConferenceParticipantModel>;

/**
 * The groups are attributes as well as fields, and both hold the same collection objects.
 */
interface RosterAttributes extends Partial<Record<RosterGroup, Group>> {
  _id?: string;
  roomID?: string;
  callType?: string;
  userCount?: number;
}

interface RosterFetchOptions {
  /** Asks for this participant alone, by the id on the media service. */
  curUserId?: string;
  success?(): void;
  error?(failure: RequestFailure): void;
}

/** Everybody who belongs to one conference. An entry is in one group at a time, and lives until it leaves the roster. */
@Model({ idAttribute: '_id' })
export class ConferenceParticipantsModel extends BaseModel<RosterAttributes> {
  /**
   * initialize() fills these from `ROSTER_GROUPS` under the names listed there, so the two have to
   * agree.
   */
  declare readonly moderators: Group;
  declare readonly speakers: Group;
  declare readonly innerOnline: Group;
  declare readonly link: Group;
  declare readonly phone: Group;
  declare readonly notConnected: Group;
  declare roomID?: string;
  declare callType?: string;
  declare isNewParticipantAvailable: boolean;
  declare currentConnection: number;
  declare infoPanelState: boolean;
  declare isFetching: boolean;
  /**
   * Set by load() for each request and read by `url`; undefined asks for the whole roster.
   */
  declare curUserId?: string;
  /**
   * Kept after it has ended, because handleSystemConnection() tells from it whether the roster was
   * ever asked for.
   */
  declare private request?: RequestHandle;
  declare private running?: Promise<void>;
  /**
   * The one fetch that waits for `running`. While it is set, further callers join it.
   */
  declare private next?: Promise<void>;
  /**
   * True while read() files the entries, so that a changed role does not move them away from the
   * server's grouping.
   */
  declare private isReading: boolean;
  declare private isReleased: boolean;
  /**
   * This and the map below are filled only during a request, and emptied when its answer has been
   * read or the next request begins.
   */
  declare private leftMeanwhile: Set<string>;
  declare private changedMeanwhile: Map<string, Participant>;

  /**
   * The connection starts as 1, so a first report of 1 is not taken for a return of the network.
   */
  override initialize({ roomID, callType }: RosterAttributes = {}): void {
    Object.assign(this, { roomID, callType, currentConnection: 1, infoPanelState: false, isFetching: false });
    Object.assign(this, { isReading: false, isReleased: false, leftMeanwhile: new Set(), changedMeanwhile: new Map() });
    this.isNewParticipantAvailable = compareAvailabilityFeatures(MIN_SERVER_VERSION.NEW_PARTICIPANTS);
    for (const name of ROSTER_GROUPS) {
      const group: Group = new BaseCollection<ConferenceParticipantModel>([], { model: ConferenceParticipantModel });
      Object.assign(this, { [name]: group });
      // The absent get no listener: a new role does not make them connected.
      if (name !== 'notConnected')
        group.on('change:userStatus change:isTempSpeaker', this.onParticipantStatusChange, this);
    }
    this.set(this.groups, { silent: true });
  }

  private get groups(): Record<RosterGroup, Group> {
    const { moderators, speakers, innerOnline, link, phone, notConnected } = this;
    return { moderators, speakers, innerOnline, link, phone, notConnected };
  }

  get userCount(): number {
    return this.get('userCount') ?? 0;
  }

  /**
   * A function, so that each request reads the current `curUserId`. The id is encoded for the
   * query: "a b" becomes `?ids=a%20b`.
   */
  override url = (): string => {
    const path = safePath`/conference/${this.id as string}/participants`;
    return this.curUserId ? `${path}?ids=${encodeURIComponent(this.curUserId)}` : path;
  };

  setFetching(isFetching: boolean): void {
    this.isFetching = isFetching;
    this.trigger('change:isFetching', isFetching);
  }

  /** One request is under way at most. All who ask during it share one fetch of the whole roster afterwards. */
  override fetch(options: RosterFetchOptions = {}): JQueryXHR {
    let outcome: Promise<void>;
    if (this.running) {
      // The wait goes on after a failure too, hence the empty catch. `next` is cleared before
      // load() so that later callers do not join a request already sent. With A running, B and C
      // share one fetch after it; D, asking during that one, gets another.
      this.next ??= this.running
        .catch(() => {})
        .then(() => {
          this.next = undefined;
          return this.load();
        });
      outcome = this.next;
    } else {
      outcome = this.load(options.curUserId);
    }
    // Each caller hears the outcome of the fetch he was given, not of the one he waited for. The
    // second handler also keeps a failure from becoming an unhandled rejection when no `error` was
    // passed.
    outcome.then(options.success, (failure) => options.error?.(failure));
    // A plain promise in spite of the type: then() works, abort() is not there.
    return outcome as unknown as JQueryXHR;
  }

  /** What the answer on its way says may be older than an event that has just come. */
  readAfterEvent(): void {
    // With no request under way, what the event has set stands and nothing is asked.
    if (this.isFetching) this.fetch();
  }

  private load(curUserId?: string): Promise<void> {
    // Also stops a fetch that was waiting when the roster was released.
    if (this.isReleased) return Promise.resolve();
    this.curUserId = curUserId;
    this.isNewParticipantAvailable = compareAvailabilityFeatures(MIN_SERVER_VERSION.NEW_PARTICIPANTS);
    // What came during a request that failed is older than the answer to this one.
    this.leftMeanwhile.clear();
    this.changedMeanwhile.clear();
    this.setFetching(true);
    // `running` is cleared before the change is announced, so a listener that fetches again at
    // once does not wait for a request that has ended.
    const end = () => {
      this.running = undefined;
      this.setFetching(false);
    };
    this.request = super.fetch() as unknown as RequestHandle;
    this.running = Promise.resolve(this.request).then(end, (failure) => {
      end();
      throw failure;
    });
    return this.running;
  }

  override sync(method: string, model: Backbone.Model, options: object = {}): JQueryXHR {
    return super.sync(method, model, { ...options, ...(this.isNewParticipantAvailable && { headers: NEW_FORMAT }) });
  }

  override parse(answer: unknown): RosterAttributes {
    // Entries made now would be filed among the living users with nobody left to release them.
    if (this.isReleased) return {};
    const { participants, userCount, allParticipants, ...rest } = asRecord(asRecord(answer).data);
    this.read(asRecord(participants), Boolean(allParticipants));
    // The server's number counts only if its version provides one and it is above 0: "12" gives
    // 12, while a missing one with three entries gives 3. That fallback counts the groups, so
    // read() has to come first.
    const isCounted = this.getAreUserCountAvailable() && Number(userCount) > 0;
    return { ...rest, userCount: isCounted ? Number(userCount) : this.getParticipantsCollectionLength() };
  }

  /** The server's grouping counts, whatever the roles say. Nobody is announced before all are in their places. */
  private read(lists: Record<string, unknown>, isWhole: boolean): void {
    const { entries, groups } = readRoster(lists, this);
    const arrivals = new Map<RosterGroup, ConferenceParticipantModel[]>();
    this.isReading = true;
    for (const [id, { group, fields }] of entries) {
      const entry = this.getUser(id);
      const attributes = { ...fields, confId: this.id as string };
      // A known entry is updated, not replaced, so whoever holds it keeps seeing its changes. If
      // its group is right as well, it stays put and no removal or addition is raised.
      entry?.set(attributes);
      if (entry && this[group].has(entry)) continue;
      if (entry) this.removeUserFromCollection(entry);
      const arrived = arrivals.get(group) ?? [];
      arrived.push(entry ?? new ConferenceParticipantModel(attributes));
      arrivals.set(group, arrived);
    }
    // Only an answer about everybody shows that somebody has gone. If the speakers are a and b and
    // the answer lists b alone, a whole answer dismisses a, a partial one leaves him.
    for (const name of isWhole ? groups : []) {
      for (const entry of this[name].filter(({ id }) => !entries.has(id as string))) this.dismiss(entry);
    }
    for (const [name, arrived] of arrivals) this[name].add(arrived);
    this.isReading = false;
    // Whoever left during the request goes back to the absent, though the answer may have listed
    // him as connected. The remembered media follow, as the entries they belong to may have come
    // only with this answer.
    for (const id of this.leftMeanwhile) this.disconnect(id);
    this.leftMeanwhile.clear();
    for (const participant of this.changedMeanwhile.values()) this.showMedia(participant);
    this.changedMeanwhile.clear();
  }

  getAreUserCountAvailable(): boolean {
    return compareAvailabilityFeatures(MIN_SERVER_VERSION.PARTICIPANT_COUNT);
  }

  getParticipantsCollectionLength(): number {
    return ROSTER_GROUPS.reduce((sum, name) => sum + this[name].length, 0);
  }

  getParticipantsCount(): number {
    return this.userCount;
  }

  /**
   * A new array, so entries may be removed while it is walked.
   */
  getAllParticipants(): ConferenceParticipantModel[] {
    return ROSTER_GROUPS.flatMap((name) => this[name].models);
  }

  getUser(id: string): ConferenceParticipantModel | undefined {
    for (const name of ROSTER_GROUPS) {
      const entry = this[name].get(id);
      if (entry) return entry;
    }
    return undefined;
  }

  getUserByVeskoId(veskoUserId: string | undefined): ConferenceParticipantModel | undefined {
    // Without this, a missing id would match the first entry that has no `veskoUserId` either.
    if (!veskoUserId) return undefined;
    for (const name of ROSTER_GROUPS) {
      const entry = this[name].find((candidate) => candidate.get('veskoUserId') === veskoUserId);
      if (entry) return entry;
    }
    return undefined;
  }

  removeParticipant(id: string): void {
    const entry = this.getUser(id);
    if (!entry) return;
    this.dismiss(entry);
    // Lowered only for somebody who was listed, and never below 0, since the count may be the
    // server's and need not match the groups.
    this.set({ userCount: Math.max(0, this.userCount - 1) });
  }

  /**
   * Without a group the entry is taken out of all of them. It is not released, because it may be
   * on its way to another group; dismiss() is for those who leave for good.
   */
  removeUserFromCollection(entry: ConferenceParticipantModel, group?: string): void {
    const names = group ? [this.groupNamed(group)] : ROSTER_GROUPS;
    for (const name of names) this[name].remove(entry);
  }

  addUserToCollection(entry: ConferenceParticipantModel): void {
    this[groupByRole(entry.attributes, this.isRegularCall)].add(entry);
  }

  onParticipantStatusChange(entry: ConferenceParticipantModel): void {
    if (this.isReading || this.notConnected.has(entry)) return;
    const group = groupByRole(entry.attributes, this.isRegularCall);
    // Taking the entry out and putting it back would raise two events for nothing.
    if (this[group].has(entry)) return;
    this.removeUserFromCollection(entry);
    this[group].add(entry);
  }

  /**
   * With the panel closed, a known entry is only moved and nothing is asked. With it open, the
   * request is for the newcomer alone where the server can do that, otherwise for everybody.
   */
  onParticipantJoined(participant: Participant): void {
    this.connect(participant.getId());
    if (!this.infoPanelState) return;
    this.fetch(this.isNewParticipantAvailable ? { curUserId: participant.getId() } : {});
  }

  onParticipantDisconnected(participant: Participant): void {
    // An answer on its way may still tell of him as connected.
    if (this.isFetching) this.leftMeanwhile.add(participant.getId());
    // Applied after the answer, his remembered media would show somebody who has left as still
    // sending.
    this.changedMeanwhile.delete(participant.getId());
    this.disconnect(participant.getId());
  }

  onParticipantMediaChanged(participant: Participant): void {
    // An answer on its way may still tell what was sent before.
    if (this.isFetching) this.changedMeanwhile.set(participant.getId(), participant);
    this.showMedia(participant);
  }

  /**
   * Does nothing while no entry carries this media id. Secondary sound alone already counts as a
   * shared screen.
   */
  private showMedia(participant: Participant): void {
    this.getUserByVeskoId(participant.getId())?.set({
      media: { audio: participant.isStreamingAudio(), video: participant.isStreamingVideo() },
      screenShared: participant.isStreamingSecondaryAudio() || participant.isStreamingSecondaryVideo(),
    });
  }

  /**
   * Finds the entry by user id, unlike the media changes, which go by the id on the media service.
   */
  onParticipantDocumentSharingChange(state: string, sharing: { userId?: string; docSharingId?: string | null }): void {
    const docSharingId = state === DEMONSTRATION_ACTION_STATE.OPEN ? sharing.docSharingId : null;
    this.getUser(sharing.userId ?? '')?.set({ docSharingId });
  }

  onInfoPanelStateChanged(isOpen: boolean): void {
    this.infoPanelState = isOpen;
  }

  /** 1 when the page has its network again, 0 when it has lost it. */
  handleSystemConnection(state: number): void {
    // Only a return counts: 1, 0, 1 reads the roster again, 1 after 1 does not.
    const isBack = state === 1 && this.currentConnection !== 1;
    this.currentConnection = state;
    // What nobody has read yet needs no refreshing.
    if (isBack && this.request) this.fetch();
  }

  /**
   * Backbone's clear() removes every attribute, so the id, which `url` needs, and the emptied
   * groups are put back.
   */
  override clear(options?: Backbone.Silenceable): this {
    const { _id } = this.attributes;
    this.empty();
    super.clear(options);
    return this.set({ _id, ...this.groups }, options);
  }

  release(): void {
    // Has to come before the abort: that ends the request as failed, whereupon a waiting fetch
    // goes on to load() and must find the mark there.
    this.isReleased = true;
    this.request?.abort();
    this.empty();
    this.stopListening();
  }

  /**
   * A call whose type is unknown counts as a regular one.
   */
  get isRegularCall(): boolean {
    return this.callType !== CONFERENCE_TYPES.CONFERENCE;
  }

  /**
   * Attendees stand in `innerOnline`, and in a regular call moderators and speakers do too. So
   * "speakers" gives `innerOnline` there but stays "speakers" in a conference, and "phone" is
   * unchanged in both.
   */
  private groupNamed(name: string): RosterGroup {
    const isInner = name === 'attendees' || (this.isRegularCall && (name === 'moderators' || name === 'speakers'));
    return isInner ? 'innerOnline' : (name as RosterGroup);
  }

  /** Somebody who is heard must not stand among the absent until the server answers. */
  private connect(veskoUserId: string): void {
    // Somebody who left and came back during the request must not be moved to the absent once the
    // answer is read.
    this.leftMeanwhile.delete(veskoUserId);
    const entry = this.getUserByVeskoId(veskoUserId);
    if (!entry || !this.notConnected.has(entry)) return;
    this.notConnected.remove(entry);
    this.addUserToCollection(entry);
  }

  /**
   * The entry is moved, not dismissed: somebody who has hung up still belongs to the call.
   */
  private disconnect(veskoUserId: string): void {
    const entry = this.getUserByVeskoId(veskoUserId);
    if (!entry || this.notConnected.has(entry)) return;
    this.removeUserFromCollection(entry);
    this.notConnected.add(entry);
  }

  /**
   * Removal alone would leave the entry filed among the living users and still reached by their
   * events.
   */
  private dismiss(entry: ConferenceParticipantModel): void {
    this.removeUserFromCollection(entry);
    entry.release();
  }

  /**
   * The entries are released while the groups still list them. The reset is silent, so the groups
   * announce nothing.
   */
  private empty(): void {
    for (const entry of this.getAllParticipants()) entry.release();
    for (const name of ROSTER_GROUPS) this[name].reset(undefined, { silent: true });
  }
}
