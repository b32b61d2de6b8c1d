import { type AnyChat, livingChats } from '../record/BaseChatModel';

/** No record of this room is the open one any more, in whichever list or search it lives, but for those kept. */
export function closeRoom(roomID: string | null | undefined, kept: readonly unknown[] = []): void {
  livingChats.byRoom.tell(roomID ?? '', (chat: AnyChat) => kept.includes(chat) || chat.set({ isActive: false }));
}
