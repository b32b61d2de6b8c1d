import { useActiveChatContext } from '../../../records/chats';

/** Nothing is taken out of a safe chat. */
export const useCanDownload = () => !useActiveChatContext().chat.room?.safeChat;
