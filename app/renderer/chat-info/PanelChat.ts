import type { AnyChat, HeadingInfo } from '../records/chats';

/** A record of the chat list or of the call history. */
export type PanelChat = AnyChat & { getChatInfo(): HeadingInfo; getChatType(): number | undefined };
