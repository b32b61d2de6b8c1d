/*
 * Puts a button into a chat's heading that opens the message search for that chat. The view takes
 * the chat from its options and mounts a React button in its own element. A click writes the chat
 * to `MessageSearchStore`, which is the only link between this button and the search.
 */
import { IconButton } from '../components/kit/basics';
import { Icon } from '../components/kit/icons';
import { BaseView, View } from '../components/view';
import { CHAT_TYPES } from '../core/consts';
import { createI18nModule } from '../core/i18n';
import { MessageSearchStore } from '../records/messages';

const buttonTexts = createI18nModule({ search: { ru: 'Поиск в этом чате', en: 'Search in this chat' } });

interface ChatToSearch {
  chatType?: number;
  _id?: string;
  roomID: string | null;
}

function SearchDialogMessageButton({ chatType = CHAT_TYPES.PRIVATE, _id = '', roomID }: ChatToSearch) {
  // The store is read at the click and not subscribed to, so a running search does not render the
  // button again.
  const open = () => {
    const { setIsInitialized, setSearchData } = MessageSearchStore.getState();
    setIsInitialized(true);
    // A chat without a room gives an empty `roomId`, since `roomID` may be null.
    setSearchData({ chatType, roomId: roomID ?? '', _id });
  };
  return (
    <IconButton aria-label={buttonTexts().t('search')} onClick={open}>
      <Icon.Magnifier size={24} />
    </IconButton>
  );
}

/** The magnifier in a chat's heading. */
@View({ tagName: 'li', className: 'heading-tools__item handle-blur chat-search-button' })
export class SearchButtonView extends BaseView<undefined, ChatToSearch> {
  render(): this {
    const { chatType, _id, roomID } = this.options;
    const props = { chatType, _id, roomID };
    this.addComponentSubview('button', { component: SearchDialogMessageButton, props, container: this.el });
    return this;
  }
}
