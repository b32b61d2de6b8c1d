import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { route } from '../living';
import type { UserChangedEvent } from '../users';
import { getAttachmentType } from './files/attachmentTypes';
import { livingHistories } from './history/MessagesCollection';
import { ATTACHMENT_TYPE, MESSAGE_TYPE } from './kinds';
import type { MessageAttributes } from './model/MessageAttributes';
import { livingMessages, type PinChange, type ReactionsChange } from './model/MessageModel';
import { recordsByPerson } from './userChange';

const { byId, unseenByRoom, pinnedByRoom } = livingMessages;

/** Not every deletion names its chat, and hardly more than one history lives at a time. */
function removeFromHistories({ messageID, _id }: { messageID?: string; _id?: string }): void {
  const id = messageID ?? _id;
  if (!id) return;
  for (const history of livingHistories.all()) {
    const { type, file } = history.handleMessageDeleted(id)?.attributes ?? {};
    const wasPicture = type === MESSAGE_TYPE.FILE && getAttachmentType(file?.file) === ATTACHMENT_TYPE.PHOTO;
    if (wasPicture) eventBus.trigger(APP_EVENTS.DELETE_IMAGE_FROM_GALLERY, id);
  }
}

export function followMessages(): () => void {
  const stopBus = route(eventBus, {
    [APP_EVENTS.UPDATE_MESSAGE]: (record: MessageAttributes) => byId.tell(record._id, (message) => message.set(record)),
    [APP_EVENTS.UPDATE_PREVIEW_MESSAGE]: ({ localID, fileUploadProgress = 0 }: MessageAttributes) =>
      byId.tell(localID, (message) => message.handleUploadProgress(fileUploadProgress)),
    [APP_EVENTS.READ_MESSAGES]: ({ roomID, maxMessageId }: { roomID?: string; maxMessageId?: string }) =>
      maxMessageId && unseenByRoom.tell(roomID, (message) => message.handleRead(maxMessageId)),
    [APP_EVENTS.DELETE_MESSAGE]: removeFromHistories,
  });
  const stopChannel = route(channel('socket-channel'), {
    [APP_EVENTS.USER_DATA_CHANGE]: (change: UserChangedEvent) =>
      recordsByPerson.tell(change._id, (record) => record.handleUserDataChange(change)),
    [APP_EVENTS.REACTIONS_CHANGED]: (change: ReactionsChange) =>
      byId.tell(change.messageId, (message) => message.handleReactionsChanged(change)),
    [APP_EVENTS.MESSAGES_PINNED]: (change: PinChange) =>
      byId.tell(change.messageId, (message) => message.handlePinned(change)),
    [APP_EVENTS.MESSAGES_UNPINNED]: (change: PinChange) =>
      byId.tell(change.messageId, (message) => message.handleUnpinned(change)),
    [APP_EVENTS.ALL_MESSAGES_UNPINNED]: (change: PinChange) =>
      pinnedByRoom.tell(change.chatId, (message) => message.handleUnpinnedAll(change)),
  });
  return () => {
    stopBus();
    stopChannel();
    for (const index of [byId, unseenByRoom, pinnedByRoom, recordsByPerson, livingHistories]) index.clear();
  };
}
