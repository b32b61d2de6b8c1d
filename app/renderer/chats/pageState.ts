import Backbone from 'backbone';

interface PageAttributes {
  isSearching: boolean;
  searchString?: string;
  activeRoomID: string | null;
}

export type PageState = Backbone.Model<PageAttributes>;

/** Each sidebar gets a new one. Others ask for the present one by `CHATS_STATE_REQUEST`. */
export function createPageState(): PageState {
  return new Backbone.Model<PageAttributes>({
    isSearching: false,
    searchString: '',
    activeRoomID: null,
  });
}
