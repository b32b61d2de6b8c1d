/*
 * Keeps one service message as a block and builds the data that a view shows of it. Construction
 * and `merge` both mark the record, store it and then file the model in two indexes, by the people
 * it names and by the message it pins; `release` takes it out of both. The handlers swap the
 * stored event for a changed copy. The sentence is not stored: `toJSON` words it anew from the
 * current attributes.
 */
import { pick } from 'underscore';
import { appStateManager } from '../../../core/app-state';
import { checkValidObjectData } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { log } from '../../../core/logging';
import { LivingRecords } from '../../living';
import { BLOCK_TYPES, BlockModel } from '../BlockModel';
import { recordsByPerson, type ShownChange } from '../userChange';
import type { MessageRecord, ServiceMessage } from '../wire/MessageRecord';
import { followedPeople, withRenamedUser } from './renames';
import { describeServiceMessage, isJoinRequest, type Sentence } from './sentences';

type ServiceMessageAttributes = MessageRecord & { id?: string; direction?: number };

export type ServiceMessageData = Omit<ServiceMessage, 'message'> &
  Pick<MessageRecord, 'roomID' | 'created'> &
  Sentence & { message: string; isMessageNotValid?: boolean };

/**
 * Asks the chat that is open now, not the message's own room. False with no open chat, or with one
 * that lacks the method.
 */
function isCurrentChatChannel(): boolean {
  const chat = appStateManager.getCurrentChat() as { isReadOnlyChatWithout?(): boolean } | undefined;
  return Boolean(chat?.isReadOnlyChatWithout?.());
}

/**
 * Gives back the same object unless the event is a join request; then it returns a copy, so the
 * caller's record stays unmarked.
 */
function markNotice(attributes: ServiceMessageAttributes): ServiceMessageAttributes {
  const { serviceMessage } = attributes;
  if (!isJoinRequest(serviceMessage?.actionType)) return attributes;
  return { ...attributes, serviceMessage: { ...serviceMessage, isFromSystem: true } };
}

/** Notices of a pin, by the id of the message whose words they tell. */
export const noticesByPinnedId = new LivingRecords<ServiceMessageModel>();

/** Something that happened to the chat rather than in it: a block of its own, which knows its sentence. */
export class ServiceMessageModel extends BlockModel<ServiceMessageAttributes> {
  constructor(attributes: ServiceMessageAttributes, options?: object) {
    // `type` stands last so that it wins over the record's own type.
    super({ ...markNotice(attributes), type: BLOCK_TYPES.SYSTEM }, options);
    this.file();
  }

  /** Takes the server's newer copy of the same message. */
  merge(record: MessageRecord): void {
    this.set({ ...markNotice(record), type: BLOCK_TYPES.SYSTEM });
    this.file();
  }

  /**
   * No new filing is needed: the change touches shown fields such as the name, while the ids stay.
   */
  handleUserDataChange(change: ShownChange): void {
    const event = this.get('serviceMessage');
    if (event) this.set({ serviceMessage: withRenamedUser(event, change) });
  }

  handlePinnedDeleted(): void {
    this.changePinned({ isDeleted: true });
  }

  /**
   * Takes the text alone. If the edited record has no `message` key, `pick` gives an empty object
   * and the old text stays.
   */
  handlePinnedEdit(edited: MessageRecord): void {
    this.changePinned(pick(edited, 'message'));
  }

  /** `message` is markup, and never the server's own. */
  override toJSON(): ServiceMessageData {
    const { roomID, created, serviceMessage } = this.attributes;
    // A `user` that came with the event would pass for the name before the sentence, so it is
    // blanked until a sentence sets its own.
    const fields = { roomID, created, ...serviceMessage, user: undefined };
    try {
      const sentence = describeServiceMessage(serviceMessage ?? {}, isCurrentChatChannel());
      if (checkValidObjectData(sentence)) return { ...fields, ...sentence } as ServiceMessageData;
    } catch (error) {
      log.error("Can,'t parse message model, error: ", error);
    }
    // Reached when the wording threw and also when the check refused its result.
    return { ...fields, message: localizationManager.get('message-not-valid'), isMessageNotValid: true };
  }

  override release(): void {
    recordsByPerson.drop(this);
    noticesByPinnedId.drop(this);
    super.release();
  }

  /**
   * With no pinned message stored, `message` stays undefined: a late edit or deletion does not
   * make one up.
   */
  private changePinned(fields: ServiceMessage['message']): void {
    const { serviceMessage } = this.attributes;
    const message = serviceMessage?.message && { ...serviceMessage.message, ...fields };
    this.set({ serviceMessage: { ...serviceMessage, message } });
  }

  /**
   * Reads the stored attributes, so it has to run after they are set. A missing event names
   * nobody, as `followedPeople({})` is empty.
   */
  private file(): void {
    recordsByPerson.file(this, ...followedPeople(this.get('serviceMessage') ?? {}).map((user) => user?._id));
    noticesByPinnedId.file(this, this.get('serviceMessage')?.message?._id);
  }
}
