import type { APP_EVENTS } from '../core/bus';
import type { MessageModel } from '../records/messages';

declare module '../core/bus' {
  interface DragAndDropChannel {
    [APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL]: [attachment: MessageModel];
  }
}
