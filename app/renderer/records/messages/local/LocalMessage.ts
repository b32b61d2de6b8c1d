/*
 * Describes messages as components receive them, apart from the wire records they are built from.
 * Every shape starts from the identity, which keeps the source record. What people write adds a
 * common base and the contents of its kind, while service and unshowable messages add only their
 * own few fields. `localType` tells the members of the final union apart.
 */
import type { ContactCard } from '../../../core/helpers';
import type { AttachmentType } from '../files/attachmentTypes';
import type { LOCAL_MESSAGE_TYPES } from '../kinds';
import type {
  FileFrame,
  LocationRecord,
  MessageAvatar,
  MessageDocument,
  MessageReaction,
  MessageRecord,
  MessageUser,
  ServiceMessage,
} from '../wire/MessageRecord';
import type { TextInterval } from './intervals';

// The form in which components render a message: texts deciphered, addresses whole and under the server.

type Kinds = typeof LOCAL_MESSAGE_TYPES;

export interface MessageIdentity {
  _id: string;
  localID: string;
  created: number;
  userID: string | null;
  /**
   * The very record that was read, not a copy, so a change to either is seen in both.
   */
  originMessage: MessageRecord;
}

/**
 * All three fields or nothing: a forward that lacks one of them is given as null.
 */
export type MessageForwarded = Required<
  Pick<MessageRecord, 'forwardFromCreatedAt' | 'forwardFromUser' | 'forwardFromUserId'>
>;

export interface MessageQuote {
  _id: string | undefined;
  user?: MessageUser;
  attachmentType: AttachmentType | null;
  preview: string | null;
  text: string | null;
  /**
   * Either true or absent, so test it for truth and don't compare it with false.
   */
  isNotValid?: true;
  isNotSupported?: true;
}

/**
 * Only the second form has `deleted`, so check for that key before reading the fields of a quote.
 */
export type MessageReplied = MessageQuote | { deleted: true };

export interface MessageBase extends MessageIdentity {
  messageStatus: Record<'isRead' | 'isEdited' | 'isPinned' | 'isFailed' | 'isUploading', boolean>;
  messageReplied: MessageReplied | null;
  messageForwarded: MessageForwarded | null;
  /**
   * Null when there are none, so a list that is present has at least one entry.
   */
  reactions: MessageReaction[] | null;
}

export interface LinkedText {
  formattedMessageText: TextInterval[] | null;
  metadataUrls: string[] | null;
}

interface Framed {
  bubbleOptions: { hasFooter: boolean; hasHeader: boolean };
}

/**
 * Takes the formatted text but leaves out `metadataUrls`, so captions of these kinds offer no link
 * addresses.
 */
type Captioned = Framed & Pick<LinkedText, 'formattedMessageText'>;

interface Download {
  /** Ready to be a link: it saves the file under `name`. */
  downloadUrl: string;
  name: string;
  fileSize: number;
}

/**
 * Each key must also exist in the local kinds, because the mapped type below looks up its
 * `localType` by the same name.
 */
interface Contents {
  TEXT: LinkedText;
  AUDIO: LinkedText & {
    audio: {
      soundSource: { messageId: string; soundId: string | undefined; soundPath: string; soundName: string };
      totalSeconds: number;
    };
  };
  IMAGE: Captioned & { image: Download & { thumbSrc: string | null; frame: FileFrame } };
  VIDEO: Captioned & { video: Download & { previewSrc: string | null; duration: string; frame: FileFrame } };
  FILE: LinkedText & { file: Download & { mimeType: string | undefined } };
  LOCATION: Captioned & { location: LocationRecord & { googleMapsHref: string } };
  CONTACT: {
    contact: {
      vcard: ContactCard;
      phoneNumber: string | null;
      isNotCityPhone: boolean;
      phoneNumberParse: string | null;
    };
  };
  STICKER: { sticker: { src: string } };
  NERLODOCUMENT: LinkedText & { nerloDocument: MessageDocument };
}

/** The messages that people write, by the name of their local kind. */
export type LocalUserMessage<Kind extends keyof Contents = keyof Contents> = {
  /**
   * Builds one object type per kind and then indexes them into a union, so 'TEXT' | 'FILE' gives
   * two separate shapes, each with its own `localType`, instead of one blurred mix.
   */
  [Name in Kind]: MessageBase & Contents[Name] & { localType: Kinds[Name] };
}[Kind];

interface LocalServiceMessage extends MessageIdentity {
  localType: Kinds['SERVICE'];
  serviceMessage: ServiceMessage;
}

export interface UnshowableMessage extends MessageIdentity {
  localType: Kinds['INVALID' | 'UNSUPPORTED'];
  userData: {
    avatar: MessageAvatar | null;
    /**
     * Null as soon as one of the four is missing, so a reader need not check them singly.
     */
    userName: Required<Pick<MessageUser, '_id' | 'name' | 'color' | 'isDeleted'>> | null;
  };
  messageForwarded: MessageForwarded | null;
}

export type LocalMessage = LocalUserMessage | LocalServiceMessage | UnshowableMessage;
