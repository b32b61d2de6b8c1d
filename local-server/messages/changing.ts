import { administers, readableChat, writableChat } from '../chats/Chat';
import { recount, sendCounters } from '../chats/counters';
import { onlineReaders } from '../chats/entries';
import { forbidden, invalid, type ServerState, type User } from '../core';
import { announceLostPins } from '../pins/unpinning';
import { type Content, MESSAGE_TYPE } from './content';
import { canSee, type Message, replaceContent, selectMessages, visibleMessage } from './Message';
import { messageRecord } from './messageRecord';

const EDITABLE: number[] = [MESSAGE_TYPE.text, MESSAGE_TYPE.file, MESSAGE_TYPE.document];

export function editMessage(state: ServerState, me: User, id: string, change: Pick<Content, 'message' | 'entities'>) {
  const message = visibleMessage(state, me._id, id);
  const { authorId, roomID, content } = message;
  writableChat(state, me, roomID);
  if (authorId !== me._id || content.forwardFromUserId || !EDITABLE.includes(content.type)) {
    throw forbidden('Not your text');
  }
  if (content.type === MESSAGE_TYPE.text && !change.message) throw invalid('The message is empty');
  const edited = replaceContent(state, message, { ...content, ...change, lastUpdated: state.now() });
  recount(state, roomID);
  sendUpdates(state, roomID, 'edit', [edited]);
  return edited;
}

/** All or none. Ids that were deleted meanwhile are passed over: two people may delete at once. */
export function deleteMessages(state: ServerState, me: User, ids: string[], isForAll: boolean): void {
  const messages = selectMessages(
    state,
    'WHERE id IN (SELECT value FROM json_each(?)) AND NOT isDeleted',
    JSON.stringify(ids),
  );
  for (const roomID of new Set(messages.map((message) => message.roomID))) {
    const chat = readableChat(state, me, roomID);
    const inChat = messages.filter((message) => message.roomID === roomID);
    const isOwn = ({ authorId, content }: Message) => authorId === me._id && !content.serviceMessage;
    if (isForAll && !inChat.every(isOwn) && !administers(state, me, chat)) throw forbidden('Not your message');

    announceLostPins(state, roomID, () => {
      for (const { id, content } of inChat) {
        if (isForAll) wipe(state, id, content);
        else state.store.run('INSERT OR IGNORE INTO hiddenMessages VALUES (?, ?)', id, me._id);
      }
    });
    recount(state, roomID, isForAll ? undefined : me._id);
    const hearers = isForAll ? onlineReaders(state, roomID).map(({ userId }) => userId) : [me._id];
    const notices = inChat.map(({ id, content }) => ({
      _id: id,
      messageID: id,
      roomID,
      mimeType: content.file?.file.mimeType,
    }));
    state.sendTo(hearers, 'message_deleted', notices);
    if (isForAll)
      sendUpdates(
        state,
        roomID,
        'replied_id_changed',
        inChat.flatMap(({ id }) => repliesTo(state, id)),
      );
    sendCounters(state, hearers);
  }
}

function wipe(state: ServerState, id: string, { type }: Content): void {
  state.store.run(
    "UPDATE messages SET isDeleted = 1, mentions = '', content = ? WHERE id = ?",
    JSON.stringify({ type }),
    id,
  );
}

function repliesTo(state: ServerState, id: string): Message[] {
  return selectMessages(state, 'WHERE repliedId = ? AND NOT isDeleted', id);
}

function sendUpdates(state: ServerState, roomID: string, source: string, messages: Message[]): void {
  for (const { userId } of onlineReaders(state, roomID)) {
    const visible = messages.filter((message) => canSee(state, userId, message));
    const messageList = visible.map((message) => messageRecord(state, message, userId));
    if (messageList.length > 0) state.sendTo(userId, 'updatemessages', { source, messageList });
  }
}
