import { ChatModel } from './ChatModel';

/** The chat of a found message. The dialog knows it by its class, and opens it at its `message`. */
export class FoundMessageChatModel extends ChatModel {}
