import type { CallHistoryChatModel } from '../records/calls';
import type { ChatModel } from '../records/chats';

/** The chat whose attachments are shown: the calls page has a record of its own for it. */
export type MediaChat = ChatModel | CallHistoryChatModel;
