import type { RequestFailure } from '../../connection/rest';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { log } from '../../core/logging';
import { DocumentService } from '../../records/documents';
import { MESSAGE_TYPE, type MessageAttributes, type MessageDocument, type MessageModel } from '../../records/messages';
import { buildMessage } from '../outgoing/buildMessage';
import type { OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';
import { previewRecord } from '../outgoing/previewRecord';
import { watchOpenChat } from '../outgoing/watchOpenChat';
import { unsentMessages } from '../unsent/unsentMessages';

type RequestOf<Name extends 'createDocument' | 'uploadDocument' | 'convertDocument'> = Parameters<
  (typeof DocumentService)[Name]
>[0];

interface Purpose {
  roomID: string;
  conferenceId?: string;
  replyMessage?: MessageModel;
}

/** Turns a created, uploaded or converted document into a preview for the composer, or at once into a message. */
class DocumentSender {
  msgModel?: OutgoingMessage;

  createDocument(request: RequestOf<'createDocument'>, conferenceId?: string) {
    return DocumentService.createDocument(request, ...this.outcome({ roomID: request.chatId, conferenceId }));
  }

  uploadDocument(request: RequestOf<'uploadDocument'>, conferenceId?: string) {
    return DocumentService.uploadDocument(request, ...this.outcome({ roomID: request.chatId, conferenceId }));
  }

  convertDocument(request: RequestOf<'convertDocument'>, replyMessage?: MessageModel, conferenceId?: string) {
    const purpose = { roomID: request.chatId, conferenceId, replyMessage };
    return DocumentService.convertDocument(request, ...this.outcome(purpose));
  }

  getMessageData(nerloDocument: MessageDocument): MessageAttributes {
    const kind = { type: MESSAGE_TYPE.NERLODOCUMENT, messageMediaType: CHAT_MEDIA_TYPES.NERLODOCUMENT };
    return previewRecord({ ...kind, nerloDocument });
  }

  /** `message` is the plain caption. False when nothing is sent: the preview and the caption should then stay. */
  sendMessage(
    attributes: MessageAttributes,
    replyMessage?: MessageModel | null,
    options?: SendOptions,
    conferenceId?: string,
  ): boolean {
    const message = buildMessage('nerloDocument', { ...attributes, replyMessage });
    if (!message) return false;
    this.msgModel = message;
    unsentMessages.send(message, { ...options, evenOffline: true });
    if (conferenceId) eventBus.trigger(APP_EVENTS.OPENING_NERLODOCUMENT_IN_CONFERENCE, message.socket);
    return true;
  }

  /** The suite may take minutes, and by then another chat may be open. */
  private outcome({ roomID, conferenceId, replyMessage }: Purpose) {
    const isSameChat = watchOpenChat();
    const onSuccessGettingDocumentData = (record: MessageDocument) => {
      eventBus.trigger(APP_EVENTS.NERLODOCUMENT_CREATED);
      const data = this.getMessageData(record);
      if (conferenceId || replyMessage) this.sendMessage({ ...data, roomID }, replyMessage, undefined, conferenceId);
      else if (isSameChat()) eventBus.trigger(APP_EVENTS.NEW_MESSAGE_REVIEW, data);
    };
    return [onSuccessGettingDocumentData, onErrorGettingDocumentData] as const;
  }
}

function onErrorGettingDocumentData(failure: RequestFailure): void {
  eventBus.trigger(APP_EVENTS.NERLODOCUMENT_CREATING_FAILED, failure);
  log.error(`It is not possible to get nerloDocument, error: ${failure.status}, time: ${dayjs().format('HH:mm:ss')}`);
}

export const DocumentMessageSender = new DocumentSender();
