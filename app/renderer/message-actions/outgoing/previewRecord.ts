import { loginUserManager } from '../../connection/session';
import { appStateManager, serverTime } from '../../core/app-state';
import { getRandomString } from '../../core/helpers';
import {
  MESSAGE_DIRECTION,
  MESSAGE_SENDER_TYPE,
  type MessageAttributes,
  type MessageUser,
} from '../../records/messages';

/** What the composer holds of an attachment until it is sent. The message then gets a local id of its own. */
export function previewRecord<Content extends MessageAttributes>(content: Content): MessageAttributes & Content {
  return {
    localID: `_${getRandomString()}`,
    roomID: appStateManager.getCurrentChatID(),
    userID: loginUserManager.getUserId() ?? undefined,
    user: loginUserManager.getUserJSON() as MessageUser,
    message: '',
    created: serverTime.now(),
    direction: MESSAGE_DIRECTION.OUTGOING,
    senderType: MESSAGE_SENDER_TYPE.ORIGIN,
    ...content,
  };
}
