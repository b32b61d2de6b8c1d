import { APP_EVENTS, type EventName, type SocketChannel } from '../../core/bus';

/** Server events whose payload goes to the event bus unchanged. */
export const PASSED_TO_BUS = {
  room_new: APP_EVENTS.NEW_ROOM,
  pinned_self: APP_EVENTS.CHAT_PIN_TOGGLED,
  pinned_swap_self: APP_EVENTS.SWAP_SELECTED_CHATS,
  pinned_failed: APP_EVENTS.CHAT_PINNING_FAILED,
  read_message: APP_EVENTS.READ_MESSAGES,
  draft_self: APP_EVENTS.DRAFT,
  conference_failed: APP_EVENTS.CONFERENCE_FAILED,
  conference_reject_mine: APP_EVENTS.CONFERENCE_REJECT_MINE,
  conference_reject_mine_another: APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER,
  conference_answer_participant: APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT,
  conference_exit_participant: APP_EVENTS.CONFERENCE_EXIT_PARTICIPANT,
  conference_answer_mine_another: APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER,
  conference_answer_failed: APP_EVENTS.CONFERENCE_ANSWER_FAILED,
  conference_cancel_mine_another: APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER,
  conference_exit_mine: APP_EVENTS.CONFERENCE_EXIT_MINE,
  conference_moved: APP_EVENTS.CONFERENCE_MOVED,
  conference_record_participant: APP_EVENTS.CONFERENCE_RECORD,
  callHistory_deleted: APP_EVENTS.CALLHISTORY_DELETE,
  conference_call_repeated: APP_EVENTS.CONFERENCE_CALL_REPEATED,
};

/** Server events whose payload goes to "socket-channel" unchanged. */
export const PASSED_TO_CHANNEL = {
  room_updated: APP_EVENTS.UPDATE_CHAT,
  unpinnedAllMessages: APP_EVENTS.ALL_MESSAGES_UNPINNED,
  updateCounters: APP_EVENTS.APP_UPDATE_MISSED_COUNTERS,
  conference_modify_media: APP_EVENTS.CONFERENCE_MEDIA_MODIFY,
  guests_detected: APP_EVENTS.GUESTS_DETECTED,
  conference_spotlite_participant: APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT,
  conference_doc_sharing_stopped: APP_EVENTS.NERLODOCUMENT_SHARING_STOP,
  conference_hand_raised: APP_EVENTS.CONFERENCE_HAND_RAISED,
  conference_hand_lowered: APP_EVENTS.CONFERENCE_HANDE_LOWERED,
  conference_hand_lowered_all: APP_EVENTS.CONFERENCE_HANDE_LOWERED_ALL,
  conference_set_as_temp_speaker: APP_EVENTS.CONFERENCE_SET_AS_TEMP_SPEAKER,
  conference_unset_as_temp_speaker: APP_EVENTS.CONFERENCE_UNSET_AS_TEMP_SPEAKER,
  raised_hands_counter: APP_EVENTS.CONFERENCE_RAISED_HAND_COUNTER,
  joinRequestCreated: APP_EVENTS.NEW_GROUP_ACCESS_REQUEST,
  joinRequestCanceled: APP_EVENTS.CANCELED_GROUP_ACCESS_REQUEST,
  joinRequestsAccepted: APP_EVENTS.JOIN_REQUESTS_ACCEPTED,
  joinRequestsRejected: APP_EVENTS.JOIN_REQUESTS_REJECTED,
  chatHistoryUpdated: APP_EVENTS.CHAT_HISTORY_UPDATED,
  update_call_history: APP_EVENTS.CALL_HISTORY_UPDATED,
} satisfies Record<string, EventName<SocketChannel>>;
