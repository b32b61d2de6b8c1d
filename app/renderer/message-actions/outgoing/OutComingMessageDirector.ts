/*
 * Decides which builder fields each kind of message fills. `begin` writes what the recipes share,
 * `asAnswer` marks the message as an original or a reply, and `encipher` comes last where the text
 * is encrypted, so that its null becomes the recipe's answer. The director keeps only the session
 * and the cipher, so one instance can serve many messages, each with a builder of its own.
 */
import type { LoginUserManager } from '../../connection/session';
import { MESSAGE_SENDER_TYPE, MESSAGE_TYPE, type MessageModel, type MessageRecord } from '../../records/messages';
import type { OutComingMessageBuilder as Builder } from './OutComingMessageBuilder';

export interface Written
  extends Pick<MessageRecord, 'roomID' | 'message' | 'entities' | 'file' | 'location' | 'nerloDocument'> {
  replyMessage?: MessageModel | null;
  /** Of the attachment that it was until now. */
  localID?: string;
}

interface Cipher {
  /** Null when it fails. */
  encryptText(text: string): string | null;
}

/** One recipe for each kind of message. A recipe answers the builder, or null when the text could not be enciphered. */
export class OutComingMessageDirector {
  constructor(
    private readonly session: Pick<LoginUserManager, 'getUser'>,
    private readonly cipher: Cipher,
  ) {}

  text(builder: Builder, data: Written): Builder | null {
    // A text that answers a file or a location takes that content along, though its own type stays
    // TEXT. Without a reply the empty object leaves all three undefined.
    const { type, file, location } = data.replyMessage?.attributes ?? {};
    if (type === MESSAGE_TYPE.FILE) builder.file(file);
    if (type === MESSAGE_TYPE.LOCATION) builder.location(location);
    this.begin(builder, MESSAGE_TYPE.TEXT, data).entities(data.entities ?? []);
    return this.encipher(asAnswer(builder, data), data);
  }

  /**
   * Sets no sender type and ignores `replyMessage`, unlike the text recipe.
   */
  contact(builder: Builder, data: Written): Builder | null {
    return this.encipher(this.begin(builder, MESSAGE_TYPE.TEXT, data).entities(data.entities ?? []), data);
  }

  /**
   * The text goes out as it is, so there is no cipher to fail and the answer is never null.
   */
  contactMobilePhone(builder: Builder, data: Written): Builder {
    const { message = '', entities = [] } = data;
    return this.begin(builder, MESSAGE_TYPE.CONTACT, data).message(message).entities(entities);
  }

  location(builder: Builder, data: Written): Builder | null {
    this.begin(builder, MESSAGE_TYPE.LOCATION, data).location(data.location);
    return this.encipher(asAnswer(builder, data), data);
  }

  /**
   * The caption stays plain here too, and entities are not passed on.
   */
  sticker(builder: Builder, data: Written): Builder {
    return asAnswer(this.begin(builder, MESSAGE_TYPE.STICKER, data), data).message(data.message ?? '');
  }

  file(builder: Builder, data: Written): Builder | null {
    const { file, entities = [] } = data;
    this.begin(builder, MESSAGE_TYPE.FILE, data).file(file).entities(entities);
    return this.encipher(asAnswer(builder, data), data);
  }

  nerloDocument(builder: Builder, data: Written): Builder | null {
    const { nerloDocument, entities = [] } = data;
    this.begin(builder, MESSAGE_TYPE.NERLODOCUMENT, data).nerloDocument(nerloDocument).entities(entities);
    return this.encipher(asAnswer(builder, data), data);
  }

  private begin(builder: Builder, type: number, { roomID, localID }: Written): Builder {
    // A missing room or local id is skipped by the builder and leaves no empty key behind.
    return builder.type(type).roomID(roomID).user(this.session.getUser()).attachmentID(localID);
  }

  private encipher(builder: Builder, { message = '' }: Written): Builder | null {
    // A missing text is enciphered as an empty string. Only null counts as failure, so the test
    // must not be loosened to a falsy one.
    const text = this.cipher.encryptText(message);
    return text === null ? null : builder.message(text);
  }
}

/**
 * Sender type and replied id are set together, so a payload marked REPLY also names its message.
 */
function asAnswer(builder: Builder, { replyMessage }: Written): Builder {
  if (!replyMessage) return builder.senderType(MESSAGE_SENDER_TYPE.ORIGIN);
  return builder.senderType(MESSAGE_SENDER_TYPE.REPLY).repliedMessage(replyMessage);
}
