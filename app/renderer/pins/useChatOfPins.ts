import { MVC_MODEL_EVENT, useMvcModel } from '../components/islands';
import { loginUserManager } from '../connection/session';
import { USER_TYPES } from '../core/consts';
import type { ChatModel } from '../records/chats';

/** Guests and a channel's readers see its pins, but the server refuses them every change. */
export function useChatOfPins(model: ChatModel): { roomID: string | null; mayUnpin: boolean } {
  // For its changes alone: the data of a contact are its user's, and know neither the room nor one's role there.
  useMvcModel({ model, event: MVC_MODEL_EVENT.CHANGE, useComponentJSON: true });
  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  return { roomID: model.roomID, mayUnpin: !isGuest && !model.isReadOnlyChat() };
}
