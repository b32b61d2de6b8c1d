import { MVC_MODEL_EVENT, useMvcModel } from '../components/islands';
import { loginUserManager } from '../connection/session';
import { USER_TYPES } from '../core/consts';
import type { ChatModel } from '../records/chats';

/** Guests and a channel's readers see its pins, but the server lets them take none away, and says nothing. */
export function useChatOfPins(model: ChatModel): { roomID?: string; mayUnpin: boolean } {
  const { modelData } = useMvcModel<{ roomID?: string; isNotAdminInChannel?: boolean }>({
    model,
    event: MVC_MODEL_EVENT.CHANGE,
  });
  const { roomID, isNotAdminInChannel } = modelData;
  return { roomID, mayUnpin: !isNotAdminInChannel && loginUserManager.getUserType() !== USER_TYPES.EXTERNAL };
}
