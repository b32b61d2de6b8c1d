import type { APP_EVENTS } from '../core/bus';
import type { MessageModel } from '../records/messages';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.DRAG_AND_DROP]: [files: File[]];
    /** The dropped file has come, and takes the place of what stood for it. */
    [APP_EVENTS.DELETE_MESSAGES_MEDIA_KEYBOARD]: [localID: string];
    [APP_EVENTS.CLOSE_CURRENT_DIALOG]: [];
  }

  interface DragAndDropChannel {
    [APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL]: [attachment: MessageModel];
  }
}
