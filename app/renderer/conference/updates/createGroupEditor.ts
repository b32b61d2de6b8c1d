import type { ConferenceModel } from '../../call-engine';
import { socketIOManager } from '../../connection/socket';
import { EDIT_GROUP_STEPS } from '../../core/consts';
import { getFormattedChatType } from '../../core/helpers';
import { editableRoomOf, GroupSettingsModalLoader } from '../../groups';
import type { AnyChat } from '../../records/chats';

/** Adds people to the call: to its group, or by making a group of a private call. The chat may not be known yet. */
export function createGroupEditor(model: ConferenceModel, chat?: AnyChat | null): GroupSettingsModalLoader {
  const { name, typeUnion = 0, targetID = '', targetId, callType = '', userInitiate = '' } = model.attributes;
  const isPrivateCall = model.isPrivate();
  const room = getFormattedChatType(typeUnion, targetID);
  // After a move the window may still hold the former chat.
  const group = !isPrivateCall && chat?.roomID === room ? editableRoomOf(chat) : undefined;
  return new GroupSettingsModalLoader({
    isCreate: false,
    isPrivateCall,
    initialStep: EDIT_GROUP_STEPS.ADD_MEMBERS,
    model: group ?? { _id: targetID, chatId: targetId, name, supportedCallTypes: [callType] },
    userInitiate,
    excludeIds: isPrivateCall ? [userInitiate, targetID] : null,
    excludeRoomIds: room ? [room] : null,
    moveToRoom(roomId) {
      if (isPrivateCall) socketIOManager.emit('conference_move_to_room', { confId: model.id, roomId });
    },
  });
}
