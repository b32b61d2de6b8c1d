import type { MessageAttributes, MessageRecord } from '../../records/messages';

type WrittenFields = 'message' | 'entities' | 'repliedMessageId' | 'file' | 'location' | 'nerloDocument' | 'silent';

/** What "sendMessage" carries. */
export interface MessagePayload
  extends Pick<MessageRecord, 'userID' | 'type' | 'roomID' | 'senderType' | WrittenFields> {
  attributes: { useclient: 'web' };
  localID: string;
  operationId: number;
}

export interface OutgoingMessage {
  socket: MessagePayload;
  /** What is shown until the server has confirmed the message. */
  local: MessageAttributes;
}

/** One message's part of a "forwardMessage", which carries lists. */
export interface ForwardPayload {
  roomID: string;
  messageId: string;
  localID: string;
}

export interface OutgoingForward extends Pick<OutgoingMessage, 'local'> {
  socket: ForwardPayload;
}

export interface SendOptions {
  /** A value of `SEND_MESSAGE_TYPE`. */
  type?: number;
}
