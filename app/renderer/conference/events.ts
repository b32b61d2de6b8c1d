import type { APP_EVENTS } from '../core/bus';
import type { MediaOrder } from './session/RunningCall';
import type { DocumentSharingEvent } from './sharing/DocumentSharing';

declare module '../core/bus' {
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
}
