/*
 * Asks the document service for a document and routes the answer. The three request methods hand
 * the service a pair of callbacks that `outcome` builds around the request, so room, conference
 * and reply are fixed at the time of the call. A success is announced first. It then goes through
 * `sendMessage` when there is a conference or a message to reply to, and otherwise becomes a
 * preview if its chat is still open.
 */
import { type RequestFailure, wasAborted } from '../../connection/rest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { log } from '../../core/logging';
import { DocumentService } from '../../records/documents';
import { MESSAGE_TYPE, type MessageAttributes, type MessageDocument, type MessageModel } from '../../records/messages';
import { buildMessage } from '../outgoing/buildMessage';
import type { OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';
import { previewRecord } from '../outgoing/previewRecord';
import { unsentMessages } from '../unsent/unsentMessages';

/**
 * Derived from the service method's first parameter, so the request types here follow its
 * signature.
 */
type RequestOf<Name extends 'createDocument' | 'uploadDocument' | 'convertDocument'> = Parameters<
  (typeof DocumentService)[Name]
>[0];

/**
 * Turns a created, uploaded or converted document into a preview for the composer, or at once into a message.
 * Its outcome events carry the caller's request, since an earlier one may still be under way.
 */
class DocumentSender {
  /**
   * The message built last. A later send overwrites it, and a failed build leaves the earlier one
   * in place.
   */
  msgModel?: OutgoingMessage;

  createDocument(request: RequestOf<'createDocument'>, conferenceId?: string) {
    return DocumentService.createDocument(request, ...this.outcome(request, conferenceId));
  }

  uploadDocument(request: RequestOf<'uploadDocument'>, conferenceId?: string) {
    return DocumentService.uploadDocument(request, ...this.outcome(request, conferenceId));
  }

  convertDocument(request: RequestOf<'convertDocument'>, replyMessage?: MessageModel, conferenceId?: string) {
    return DocumentService.convertDocument(request, ...this.outcome(request, conferenceId, replyMessage));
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
    // Null here means that the caption could not be enciphered. Returning before the lines below
    // leaves `msgModel` as it was and triggers nothing.
    const message = buildMessage('nerloDocument', { ...attributes, replyMessage });
    if (!message) return false;
    this.msgModel = message;
    // `evenOffline` stands after the spread, so it holds whatever the caller's options say.
    unsentMessages.send(message, { ...options, evenOffline: true });
    if (conferenceId) eventBus.trigger(APP_EVENTS.OPENING_NERLODOCUMENT_IN_CONFERENCE, message.socket);
    return true;
  }

  /** The suite may take minutes, and by then another chat may be open. */
  private outcome(request: { chatId: string }, conferenceId?: string, replyMessage?: MessageModel) {
    // Runs when the service has the record. The created event fires in every case, even when the
    // preview is then dropped.
    const onSuccessGettingDocumentData = (record: MessageDocument) => {
      eventBus.trigger(APP_EVENTS.NERLODOCUMENT_CREATED, request, record);
      // `getMessageData` fills in the chat that is open now, so the request's room has to be
      // written over it. If '3-a' asked and '3-b' is open when the answer comes, the record says
      // '3-b' until this line restores '3-a'.
      const data = { ...this.getMessageData(record), roomID: request.chatId };
      if (conferenceId || replyMessage) this.sendMessage(data, replyMessage, undefined, conferenceId);
      else if (appStateManager.getCurrentChatID() === data.roomID)
        eventBus.trigger(APP_EVENTS.NEW_MESSAGE_REVIEW, data);
    };
    const onErrorGettingDocumentData = (failure: RequestFailure) => {
      // An aborted request is neither announced nor logged as a failure.
      if (wasAborted(failure)) return;
      eventBus.trigger(APP_EVENTS.NERLODOCUMENT_CREATING_FAILED, failure, request);
      log.error(
        `It is not possible to get nerloDocument, error: ${failure.status}, time: ${dayjs().format('HH:mm:ss')}`,
      );
    };
    // `as const` keeps this a tuple of two, which lets the callers spread it into the service's
    // parameters.
    return [onSuccessGettingDocumentData, onErrorGettingDocumentData] as const;
  }
}

export const DocumentMessageSender = new DocumentSender();
