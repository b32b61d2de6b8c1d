import Backbone from 'backbone';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { PAGE_NAMES } from '../../core/consts';
import { copyToClipBoard, downloadFile, navigateToChats } from '../../core/helpers';
import { hostIpcHelpers } from '../../core/host';
import { log } from '../../core/logging';
import { addressOnServer, downloadLink, type MessageModel } from '../../records/messages';

export function requestReply(message: MessageModel): void {
  eventBus.trigger(APP_EVENTS.REPLY_MESSAGE, message);
}

export function requestEdit(message: MessageModel): void {
  eventBus.trigger(APP_EVENTS.EDIT_MESSAGE, message);
}

/** A list for one event. It lets go of the messages afterwards, or each would keep every list that it was ever in. */
export function lendAsCollection(messages: MessageModel[], lend: (list: Backbone.Collection<MessageModel>) => void) {
  const list = new Backbone.Collection(messages);
  lend(list);
  for (const message of messages) message.off('all', undefined, list);
}

/** The chats to forward to are picked in the chat list, so that page comes first. */
export function requestForward(messages: MessageModel[]): void {
  const chats = channel('chats-channel');
  const start = () => lendAsCollection(messages, (list) => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, list));
  if (navigateToChats() === PAGE_NAMES.CHATS) start();
  else chats.once(APP_EVENTS.CHATS_READY, start);
}

export function goToMessageInChat(messageId: string): void {
  eventBus.trigger(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId, needToHighlight: true });
}

export async function copyMessageText(message: MessageModel): Promise<void> {
  try {
    copyToClipBoard(await message.getInfoForCopyMessage());
  } catch (error) {
    log.debug('It is not possible to copy the message, error: ', error);
  }
}

export function downloadMessageFile(message: MessageModel): void {
  const { fileUrl, fileOriginalName = '' } = message.toJSON();
  if (fileUrl) downloadFile(downloadLink(fileUrl, fileOriginalName), fileOriginalName);
}

/** The host asks for a folder, and saves the files into it one after another. */
export function downloadMessageFiles(messages: readonly MessageModel[]): void {
  const files = messages.flatMap((message) => {
    const { fileUrl, fileOriginalName: name = '', size = 0 } = message.toJSON();
    return fileUrl ? { url: addressOnServer(fileUrl), name, size } : [];
  });
  hostIpcHelpers.downloadMultiple({ files, size: files.reduce((sum, { size }) => sum + size, 0) });
}
