import type { APP_EVENTS } from '../core/bus';
import type { MessageModel } from '../records/messages';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.DRAG_AND_DROP]: [files: File[]];
    [APP_EVENTS.CLOSE_CURRENT_DIALOG]: [];
  }

  interface DragAndDropChannel {
    [APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL]: [attachment: MessageModel];
  }

  interface ChatsChannel {
    [APP_EVENTS.SELECT_EMOJI_TAB]: [];
    [APP_EVENTS.MESSAGE_REPLY_CLOSE]: [];
    [APP_EVENTS.MESSAGE_REPLY_MODEL]: () => MessageModel | undefined;
    /** What was written for the messages or the contact that are on their way to another chat, as markup. */
    [APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT]: () => string;
  }
}
