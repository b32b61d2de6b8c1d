/*
 * Assembles one outgoing message in two forms: the payload for the server and the record shown
 * locally. The setters can be chained, and most write to the payload through `set`, while what
 * only the client needs goes to `localFields`. `getMessage` ends the chain by adding the ids and
 * merging both parts. A builder serves a single message, because its payload object itself is
 * handed out as `socket`.
 */
import _ from 'underscore';
import { offlineManager } from '../../connection/offline';
import type { CurrentUserModel } from '../../connection/session';
import { serverTime } from '../../core/app-state';
import { getRandomString } from '../../core/helpers';
import {
  type FileRecord,
  type LocationRecord,
  MESSAGE_DIRECTION,
  MESSAGE_SENDER_TYPE,
  type MessageAttributes,
  type MessageDocument,
  type MessageEntity,
  type MessageModel,
  type MessageUser,
} from '../../records/messages';
import type { MessagePayload, OutgoingMessage } from './OutgoingMessage';

/** Collects the fields of one message. */
export class OutComingMessageBuilder {
  /**
   * Shared by all builders and raised in `getMessage`, so the first message gets 1 and the next 2.
   * A builder that is given up before then uses no number.
   */
  private static operationCount = 0;
  private readonly payload: Omit<MessagePayload, 'localID' | 'operationId'> = { attributes: { useclient: 'web' } };
  /**
   * The time is taken when the builder is made, not in `getMessage`. The empty list gives the
   * local copy entities even when no recipe sets them.
   */
  private readonly localFields: MessageAttributes = { created: serverTime.now(), entities: [] };

  user(user: CurrentUserModel): this {
    this.localFields.user = user.toJSON() as MessageUser;
    return this.set('userID', user.get('_id'));
  }

  type(type: number): this {
    return this.set('type', type);
  }

  roomID(roomID: string | undefined): this {
    return this.set('roomID', roomID);
  }

  senderType(senderType: number): this {
    return this.set('senderType', senderType);
  }

  message(message: string): this {
    return this.set('message', message);
  }

  location(location: LocationRecord | undefined): this {
    return this.set('location', location);
  }

  file(file: FileRecord | undefined): this {
    return this.set('file', file);
  }

  nerloDocument(nerloDocument: MessageDocument | undefined): this {
    return this.set('nerloDocument', nerloDocument);
  }

  attachmentID(attachmentID: string | undefined): this {
    // Kept out of the payload: only the local copy remembers which attachment it came from.
    if (attachmentID) this.localFields.attachmentID = attachmentID;
    return this;
  }

  entities(entities: MessageEntity[]): this {
    this.localFields.entities = entities;
    return this.set('entities', entities);
  }

  /** Known by its id alone, it can't be quoted before the echo tells of it. The bubble passes for no reply until then. */
  repliedMessage(replied: MessageModel): this {
    // The quote is a copy of the attributes with the text from `getMessage()` in place of the
    // stored one. In the other case the payload still says reply, and only the local sender type
    // differs.
    if (replied.get('type')) this.localFields.repliedMessage = { ...replied.attributes, message: replied.getMessage() };
    else this.localFields.senderType = MESSAGE_SENDER_TYPE.ORIGIN;
    return this.set('repliedMessageId', replied.get('_id'));
  }

  getMessage(): OutgoingMessage {
    OutComingMessageBuilder.operationCount += 1;
    // This changes the payload in place, so a second call would also renumber the result of the
    // first.
    const socket = Object.assign(this.payload, {
      localID: `_ ${getRandomString()}`,
      operationId: OutComingMessageBuilder.operationCount,
    });
    // Later spreads win: `localFields` overrides the payload, which is how a local `senderType`
    // can differ from the one sent. `_id` repeats the local id.
    const local = {
      _id: socket.localID,
      isSending: true,
      isFailed: offlineManager.showStatus,
      direction: MESSAGE_DIRECTION.OUTGOING,
      ...(socket.file && { isFileUploading: true, fileUploadProgress: 0 }),
      ...socket,
      ...this.localFields,
    };
    return { socket, local: _.omit(local, 'silent') };
  }

  private set<Name extends keyof MessagePayload>(name: Name, value: MessagePayload[Name]): this {
    // An undefined value leaves the key out of the payload altogether, while an empty string or
    // list is still written.
    if (value !== undefined) Object.assign(this.payload, { [name]: value });
    return this;
  }
}
