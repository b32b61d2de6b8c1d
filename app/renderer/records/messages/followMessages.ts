/*
 * Carries message events from the bus and the socket channel to the living records they concern.
 * The handlers look records up in shared indexes, by own id, quoted id, room, person or pinned
 * message, so an event does not walk through whole histories. Events that a page under way could
 * undo are applied at once and handed to the histories for a repeat. Stopping first ends both
 * subscriptions and then empties the indexes.
 */
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { route } from '../living';
import type { UserChangedEvent } from '../users';
import { type Deletion, deletedId } from './deletion';
import { getAttachmentType } from './files/attachmentTypes';
import { livingHistories } from './history/MessagesCollection';
import { ATTACHMENT_TYPE, MESSAGE_TYPE } from './kinds';
import type { MessageAttributes } from './model/MessageAttributes';
import { livingMessages, type PinChange, type ReactionsChange } from './model/MessageModel';
import { isOwnReading, type ReadNotice } from './readNotice';
import { noticesByPinnedId } from './service/ServiceMessageModel';
import { recordsByPerson, type ShownChange, shownChange } from './userChange';
import { isLocalCopy } from './wire/MessageRecord';

const { byId, byQuotedId, unseenByRoom, pinnedByRoom } = livingMessages;

function remove(id: string): void {
  // Not every deletion names its chat, and hardly more than one history lives at a time.
  for (const history of livingHistories.all()) {
    // A history that does not hold the message yields no attributes, so `type` is undefined and
    // the gallery is not told. This also keeps a repeated deletion quiet.
    const { type, file } = history.handleMessageDeleted(id)?.attributes ?? {};
    const wasPicture = type === MESSAGE_TYPE.FILE && getAttachmentType(file?.file) === ATTACHMENT_TYPE.PHOTO;
    if (wasPicture) eventBus.trigger(APP_EVENTS.DELETE_IMAGE_FROM_GALLERY, id);
  }
  // Other records of the message leave their lists too, without announcing it once more.
  byId.tell(id, (message) => message.trigger('destroy', message, message.collection));
  noticesByPinnedId.tell(id, (notice) => notice.handlePinnedDeleted());
}

/** `localID` answers the repeat of a message that did arrive and has been deleted since: its copy goes. */
function handleDeletion(deletion: Deletion): void {
  const { localID } = deletion;
  const id = deletedId(deletion);
  if (id) remove(id);
  // The check matters because `localID` may name a confirmed message, which has to stay: `_ 2` on
  // an unsent copy is removed, a server id is not.
  if (localID && byId.find(localID).some(({ attributes }) => isLocalCopy(attributes))) remove(localID);
}

/**
 * One edit has three audiences: the message itself, the messages that quote it and the notices of
 * its pin. Each is found separately, so a quote is updated even when the quoted message is not
 * loaded.
 */
function handleUpdate(record: MessageAttributes): void {
  byId.tell(record._id, (message) => message.set(record));
  byQuotedId.tell(record._id, (message) => message.handleQuotedEdit(record));
  noticesByPinnedId.tell(record._id, (notice) => notice.handlePinnedEdit(record));
}

function handleReading(notice: ReadNotice): void {
  const { roomID, maxMessageId } = notice;
  if (!maxMessageId) return;
  // `created` is undefined when the last read message is not loaded; the messages then have just
  // its id to compare with.
  const newest = { _id: maxMessageId, created: byId.find(maxMessageId)[0]?.get('created') };
  unseenByRoom.tell(roomID, (message) => message.handleRead(newest, isOwnReading(notice)));
}

function handleUserChange(change: ShownChange): void {
  recordsByPerson.tell(change._id, (record) => record.handleUserDataChange(change));
}

/** A page that is on its way may be older than the event. Each of these events can be applied twice. */
function alsoAfterPage<Event>(handle: (event: Event) => void): (event: Event) => void {
  // Suppose an edit arrives while a page with the old text is loading: it is applied now, the page
  // brings the old text back, and the repeat restores the edit. Handlers passed in must therefore
  // set a state and not add to one.
  return (event) => {
    handle(event);
    for (const history of livingHistories.all()) history.repeatAfterPage(() => handle(event));
  };
}

export function followMessages(): () => void {
  const stopBus = route(eventBus, {
    // No page holds a local copy, and its upload may have gone on by then.
    [APP_EVENTS.UPDATE_MESSAGE]: (record: MessageAttributes) =>
      isLocalCopy(record) ? handleUpdate(record) : alsoAfterPage(handleUpdate)(record),
    [APP_EVENTS.UPDATE_PREVIEW_MESSAGE]: ({ localID, fileUploadProgress = 0 }: MessageAttributes) =>
      byId.tell(localID, (message) => message.handleUploadProgress(fileUploadProgress)),
    [APP_EVENTS.READ_MESSAGES]: alsoAfterPage(handleReading),
    [APP_EVENTS.DELETE_MESSAGE]: handleDeletion,
  });
  const stopChannel = route(channel('socket-channel'), {
    [APP_EVENTS.USER_DATA_CHANGE]: (change: UserChangedEvent) => {
      // Filtering comes before `alsoAfterPage`, so a change that no message shows, such as a
      // status, does not queue a repeat either.
      const shown = shownChange(change);
      if (shown) alsoAfterPage(handleUserChange)(shown);
    },
    [APP_EVENTS.REACTIONS_CHANGED]: alsoAfterPage((change: ReactionsChange) =>
      byId.tell(change.messageId, (message) => message.handleReactionsChanged(change)),
    ),
    [APP_EVENTS.MESSAGES_PINNED]: alsoAfterPage((change: PinChange) =>
      byId.tell(change.messageId, (message) => message.handlePinned(change)),
    ),
    [APP_EVENTS.MESSAGES_UNPINNED]: alsoAfterPage((change: PinChange) =>
      byId.tell(change.messageId, (message) => message.handleUnpinned(change)),
    ),
    [APP_EVENTS.ALL_MESSAGES_UNPINNED]: alsoAfterPage((change: PinChange) =>
      pinnedByRoom.tell(change.chatId, (message) => message.handleUnpinnedAll(change)),
    ),
  });
  return () => {
    stopBus();
    stopChannel();
    // The indexes belong to their modules and outlive this call; left filled, they would offer the
    // old records to the next start. Clearing forgets the records without ending them.
    for (const index of [
      byId,
      byQuotedId,
      unseenByRoom,
      pinnedByRoom,
      recordsByPerson,
      noticesByPinnedId,
      livingHistories,
    ])
      index.clear();
  };
}
