import type { APP_EVENTS, BusEvents, EventName, Payload, SocketChannel } from '../../core/bus';

interface Page extends BusEvents, Omit<SocketChannel, keyof BusEvents> {}

/** What the page's own event of this name carries, as the server gives it. */
export type Told<Name extends EventName<Page>> = Payload<Page, Name>[0];

/**
 * What the server says with the events that are translated into the page's own. Nothing has checked it: any field may
 * be missing. Those that are only passed on carry what the page's event declares.
 */
export interface ServerPayloads {
  onlinestatus: Told<typeof APP_EVENTS.ONLINE_STATUS>;
  incallstatus: Told<typeof APP_EVENTS.IN_CALL_STATUS>;
  user_updated: Told<typeof APP_EVENTS.USER_DATA_CHANGE>;
  set_donotdisturb_self: { state?: boolean };
  logout: { userId?: string };

  new_room: { conversation?: { _id?: string }; roomID?: string };
  added_to_chat: { roomID?: string };
  room_deleted: Told<typeof APP_EVENTS.DELETE_ROOM>;
  history_deleted: Told<typeof APP_EVENTS.DELETE_ROOM>;
  history_action: { roomID?: string; userId?: string; userName?: string; action?: string; command?: string };
  mute: { action?: string; target?: string; type?: number };
  history_notifications: { roomID?: string; action?: string };

  newmessage: Told<typeof APP_EVENTS.NEW_MESSAGE>;
  updatemessages: { messageList?: (Told<typeof APP_EVENTS.UPDATE_MESSAGE> & { deleted?: unknown })[] };
  message_deleted: Told<typeof APP_EVENTS.DELETE_MESSAGE>[];
  reactions_changed: { roomId: string; messages?: Told<typeof APP_EVENTS.REACTIONS_CHANGED>[] };
  messagesPinned: { chatId: string; ids?: string[]; pinnedForAll?: number };
  messagesUnpinned: { chatId: string; ids?: string[] };

  conference_request: { confId?: string; roomID?: string; userStatus?: number; confInfo?: object };
  conference_cancel_participant: Told<typeof APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT>;
  conference_cancel_mine: Told<typeof APP_EVENTS.CONFERENCE_CANCEL_MINE>;
  conference_answer_mine: Told<typeof APP_EVENTS.CONFERENCE_ANSWER_MINE>;
  conference_deleted: { ids?: string[] };
  conference_doc_sharing_started: { callId?: string; conferenceId?: string; userId?: string; veskoUserId?: string };
}
