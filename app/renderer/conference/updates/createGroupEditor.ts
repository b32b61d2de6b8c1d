import type { ConferenceModel } from '../../call-engine';
import { socketIOManager } from '../../connection/socket';
import { EDIT_GROUP_STEPS } from '../../core/consts';
import { getFormattedChatType } from '../../core/helpers';
import { GroupSettingsModalLoader } from '../../groups';

/** Adds people to the call: to its group, or by making a group of a private call. */
export function createGroupEditor(model: ConferenceModel): GroupSettingsModalLoader {
  const { name, typeUnion = 0, targetID = '', targetId, callType = '', userInitiate = '' } = model.attributes;
  const isPrivateCall = model.isPrivate();
  const room = getFormattedChatType(typeUnion, targetID);
  return new GroupSettingsModalLoader({
    isCreate: false,
    isPrivateCall,
    initialStep: EDIT_GROUP_STEPS.ADD_MEMBERS,
    model: { _id: targetID, chatId: targetId, name, supportedCallTypes: [callType] },
    userInitiate,
    excludeIds: isPrivateCall ? [userInitiate, targetID] : null,
    excludeRoomIds: room ? [room] : null,
    moveToRoom(roomId) {
      if (isPrivateCall) socketIOManager.emit('conference_move_to_room', { confId: model.id, roomId });
    },
  });
}
