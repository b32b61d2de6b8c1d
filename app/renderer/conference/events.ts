import type { ConferenceMemberModel } from '../call-engine';
import type { APP_EVENTS } from '../core/bus';
import type { Spotlight } from './main-area/Pins';
import type { MediaOrder } from './session/MediaOrders';
import type { DocumentSharingEvent } from './sharing/DocumentSharing';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.CALL_MODAL_CHANGE]: [];
    /** The call's chat has been fetched, or fetched again. */
    [APP_EVENTS.CHAT_MODEL_UPDATED]: [];
    [APP_EVENTS.CONFERENCE_SWITCH_PARTICIPANT_VIDEO]: [member: ConferenceMemberModel];
    /** Without a user it only ends. `CONFERENCE_REMOTE_CONTROL_REQUEST` is the same name. */
    [APP_EVENTS.CONFERENCE_REMOTE_CONTROL_STOP]: [request?: { userId?: string }];
    /** The server rings somebody once more. */
    [APP_EVENTS.CONFERENCE_CALL_REPEATED]: [call: { userId?: string; conferenceId?: string }];
  }

  /** The tools. A value that is left out means the other of two. */
  interface BusEvents {
    [APP_EVENTS.CALL_TOOLS_SCREEN_SHARE]: [isWanted?: boolean];
    [APP_EVENTS.CALL_TOOLS_ADD_USERS]: [];
    [APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC]: [isMosaic?: boolean];
    [APP_EVENTS.CALL_TOOLS_TOGGLE_HIDE_PARTICIPANTS]: [isHiding: boolean];
    [APP_EVENTS.CALL_TOOLS_TOGGLE_FULL_SCREEN]: [click: JQuery.TriggeredEvent | null, isForced?: boolean];
  }

  interface GroupMediaChannel {
    /** The call's window has become small or docked. */
    [APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE]: [state?: { disabled: boolean }];
  }

  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.CONFERENCE_MEDIA_MODIFY]: [order: MediaOrder];
    [APP_EVENTS.NERLODOCUMENT_SHARING_START]: [event: DocumentSharingEvent];
    [APP_EVENTS.NERLODOCUMENT_SHARING_STOP]: [event: DocumentSharingEvent];
  }

  interface AppChannel {
    /** Whether those without sound and picture are hidden. */
    [APP_EVENTS.IS_VISIBLE_CONFERENCE_PARTICIPANTS]: [isHiding: boolean];
    /** Brings a participant to the front, for this user alone. */
    [APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT]: [participant: Spotlight];
    [APP_EVENTS.APP_COLLAPSE_CALL_VIEW]: [];
    [APP_EVENTS.APP_EXPAND_CALL_VIEW]: [];
    /** Docks the call, or makes a docked one small. The hook names the tool that gets the focus. */
    [APP_EVENTS.APP_MODAL_CALL_VIEW]: [hook?: string];
  }
}
