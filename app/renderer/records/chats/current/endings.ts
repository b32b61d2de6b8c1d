import type { Ending } from '../../../core/alerts';
import { appStateManager } from '../../../core/app-state';
import { APP_EVENTS, createEvents, eventBus } from '../../../core/bus';
import { deletedId } from '../../messages';
import type { AnyChat } from '../record/BaseChatModel';

/** After either of these the user may have lost the right to see the chat's messages. */
export const ACCESS_CHANGES = 'change:room.guestMessageAccessForbidden change:room.mobileOnlyMessageAccess';

/** The chat was deleted, or the user has no part in it any more. */
export function untilChatGoes(roomID?: string | null): Ending {
  return (close) => {
    const listener = createEvents();
    listener.listenTo(eventBus, APP_EVENTS.DELETE_ROOM, (room) => {
      if (room?.roomID && room.roomID === roomID) close();
    });
    return () => void listener.stopListening();
  };
}

/** Somebody who administers the chat does so no more. What was open only to administrators goes with the right. */
export function untilDemotion(chat: AnyChat): Ending {
  return (close) => {
    const listener = createEvents();
    if (chat.hasAdmin()) listener.listenTo(chat, 'change:room', () => chat.hasAdmin() || close());
    return () => void listener.stopListening();
  };
}

/** What is about the content of the open chat goes also when another one is opened, or its messages may not be read. */
export function untilChatCloses(chat?: AnyChat): Ending {
  const untilGone = untilChatGoes(chat?.roomID);
  return (close) => {
    const listener = createEvents();
    listener.listenTo(appStateManager.state, 'change:chatID', close);
    if (chat) listener.listenTo(chat, `${ACCESS_CHANGES} destroy`, close);
    const stop = untilGone(close);
    return () => {
      listener.stopListening();
      stop();
    };
  };
}

/** The last of the messages was deleted. Asked at each deletion: a viewer may show another one by then. */
export function untilMessagesGo(messageIds: () => unknown[]): Ending {
  return (close) => {
    const listener = createEvents();
    const gone = new Set<unknown>();
    listener.listenTo(eventBus, APP_EVENTS.DELETE_MESSAGE, (deletion) => {
      gone.add(deletedId(deletion));
      if (messageIds().every((id) => gone.has(id))) close();
    });
    return () => void listener.stopListening();
  };
}
