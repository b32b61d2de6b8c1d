import Backbone from 'backbone';
import type { ChatModel } from '../records/chats';
import type { MessageModel } from '../records/messages';

export type ForwardedMessages = Backbone.Collection<MessageModel> | MessageModel[];

interface PageAttributes {
  isSearching: boolean;
  searchString?: string;
  isForwarding: boolean;
  forwardMessages: ForwardedMessages;
  activeRoomID: string | null;
  isContactSharing: boolean;
  contactData: ChatModel | null;
  /** The text that goes with the forwarded messages, or the shared contact with the words beside it, as markup. */
  draftText?: string;
  /** Several chats are being ticked. */
  hasPanelSelected?: boolean;
}

export type PageState = Backbone.Model<PageAttributes>;

/** Each sidebar gets a new one. Others ask for the present one by `CHATS_STATE_REQUEST`. */
export function createPageState(): PageState {
  return new Backbone.Model<PageAttributes>({
    isSearching: false,
    searchString: '',
    isForwarding: false,
    forwardMessages: [],
    activeRoomID: null,
    isContactSharing: false,
    contactData: null,
  });
}
