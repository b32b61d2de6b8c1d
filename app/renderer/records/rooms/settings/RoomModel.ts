import type Backbone from 'backbone';
import _ from 'underscore';
import { BaseModel, safePath } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { deepCopy } from '../../../core/helpers';
import { Model, type ValidationRules } from '../../../core/mvc';
import { UsersCollection } from '../../users';
import type { RoomLink, RoomRecord } from '../records';
import { creationForm } from './creationForm';
import { mergeSettings } from './mergeSettings';
import type { RoomAttributes } from './RoomAttributes';
import { ROOM_SETTINGS, type RoomSetting, settingChange, settingChanges } from './settingChanges';

type SyncOptions = NonNullable<Parameters<BaseModel['sync']>[2]>;

export const ROOM_NAME_MAX_LENGTH = 100;

/** Members and picture have requests of their own. */
const SAVED_APART = ['avatar', 'file', 'users', 'tempUsers', 'tempExternalUsers', 'temporaryImage', 'externalUsers'];

/** One room's settings while they are edited. It remembers what the server holds, and sends only the difference. */
@Model({
  defaults: () => ({
    externalUsers: new UsersCollection(),
    users: new UsersCollection(),
    supportedCallTypes: { regular: true, conference: false },
  }),
  validation: {
    name: { required: true, minLength: 1, maxLength: ROOM_NAME_MAX_LENGTH, messageKey: 'create-room-warning-message' },
  },
})
export class RoomModel extends BaseModel<RoomAttributes> {
  private previousState?: RoomAttributes;

  constructor(attributes?: RoomAttributes, options?: { validation?: ValidationRules }) {
    super(attributes);
    if (options?.validation) this.validation = deepCopy(options.validation);
  }

  override url = (): string => `${this.apiRoot}${safePath`/room/${String(this.id ?? '')}`}`;

  override parse(answer: unknown): RoomAttributes {
    return asRecord(asRecord(answer).data);
  }

  setPrevModelState(entry?: { key: keyof RoomAttributes; value: unknown }): void {
    this.previousState = deepCopy(entry ? { ...this.getPrevModelState(), [entry.key]: entry.value } : this.attributes);
  }

  /** A copy, so that a value taken back into the record can be edited again. */
  getPrevModelState(): RoomAttributes {
    return deepCopy(this.previousState ?? this.attributes);
  }

  getEssentialAttributes(attributes: RoomAttributes = this.attributes): RoomAttributes {
    return _.omit(attributes, SAVED_APART);
  }

  /**
   * The server holds other settings now: what the user has not touched follows, and a save sends the difference to these.
   * Answers what both have changed, of which the record keeps the user's own.
   */
  follow(held: RoomAttributes): RoomSetting[] {
    const base = this.getPrevModelState();
    const { settings, contested } = mergeSettings(base, this.attributes, held);
    this.previousState = deepCopy({ ...base, ..._.pick(held, ROOM_SETTINGS) });
    this.set(settings);
    return contested;
  }

  checkModelStateChange(): boolean {
    const asJson = (state: RoomAttributes): unknown => JSON.parse(JSON.stringify(this.getEssentialAttributes(state)));
    return !_.isEqual(asJson(this.getPrevModelState()), asJson(this.attributes));
  }

  getNewChatState(setting: RoomSetting): unknown {
    return settingChange(setting, this.getPrevModelState(), this.attributes);
  }

  getRequest(): string | Record<string, never> {
    const changes = settingChanges(this.getPrevModelState(), this.attributes);
    return _.isEmpty(changes) ? {} : JSON.stringify(changes);
  }

  soloUsersGroup(): boolean {
    return this.get('users')?.length === 0 && !this.getLink();
  }

  getLink(): RoomLink | null | undefined {
    return this.get('link');
  }

  getAccessByRequest(): number | undefined {
    return this.getLink()?.byApproveAccess;
  }

  getUseOneTimePassword(): number | undefined {
    return this.getLink()?.useOneTimePassword;
  }

  getConferenceStatisticsAdminsOnly(): number | undefined {
    return this.get('showCallStatisticsAdminsOnly');
  }

  getExtNumber(): string | null | undefined {
    return this.get('room')?.extensionNumber;
  }

  /** Whether the picture must be sent: a file was chosen, or the picture that the room has was removed. */
  getUpdateAvatar(isAvatarChanged?: boolean): boolean {
    return Boolean(this.get('file') || (isAvatarChanged && this.get('avatar')));
  }

  update(fields: RoomRecord): void {
    this.set({ room: { ...this.get('room'), ...fields } });
  }

  override clear(options?: Backbone.Silenceable): this {
    const users = this.get('users');
    this.release();
    super.clear(options);
    return this.set({ users }, options);
  }

  /** A save under way goes on: the user has asked for it. */
  release(): void {
    for (const members of [this.get('users'), this.get('externalUsers')]) {
      if (members instanceof UsersCollection) members.reset();
    }
    this.stopListening();
  }

  override sync(method: string, model: this, options: SyncOptions = {}): JQueryXHR {
    if (method !== 'create' && method !== 'update') return super.sync(method, model, options);
    // The record may be cleared before the answer comes, and its caller must hear of the success all the same.
    Object.assign(options, { validate: false });
    const form = { contentType: false, processData: false } as const;
    if (method === 'create')
      return super.sync(method, model, { ...options, ...form, data: creationForm(this.attributes) });

    const sent = deepCopy(this.attributes);
    const base = this.getPrevModelState();
    return super.sync(method, model, {
      ...options,
      data: this.getRequest(),
      contentType: 'application/json; charset=utf-8',
      success: (answer, ...rest) => {
        this.takeAsSaved(sent, this.parse(answer), base);
        options.success?.(answer, ...rest);
      },
    });
  }

  /** The next save sends none of this again; above all it makes no second link, which would retire the first. */
  private takeAsSaved(sent: RoomAttributes, answered: RoomAttributes, base: RoomAttributes): void {
    const link = sent.link?.new ? (answered.room?.link ?? _.omit(sent.link, 'new')) : sent.link;
    if (sent.link?.new && _.isEqual(sent.link, this.getLink())) this.set({ link });
    const present = this.getPrevModelState();
    // Told while the request was on its way, and thus at least as new as its answer.
    const told = ROOM_SETTINGS.filter((name) => !_.isEqual(present[name], base[name]));
    const saved = { ..._.pick(present, SAVED_APART), ...this.getEssentialAttributes(sent), link, ...answered };
    this.previousState = deepCopy({ ...saved, ..._.pick(present, told) });
  }
}
