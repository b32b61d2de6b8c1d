/*
 * Lists what the search is limited to: the chat, and below it the sender and the dates if they are
 * set. The rows share `FilterRow`, which shows placeholders while a name is being read and has a
 * cross at its end. The chat's cross closes the search, whereas the other two clear one value in
 * `MessageSearchStore` and send the focus back to the input. Names and avatars come from the room
 * and user records, by the ids that the search holds.
 */
import type { ReactNode } from 'react';
import { AVATAR_SIZE, IconButton } from '../../components/kit/basics';
import { ICON_TYPE, Icon } from '../../components/kit/icons';
import { Skeleton } from '../../components/kit/lists';
import { AvatarContainer, useDelayedAppearance } from '../../components/kit/resources';
import { loginUserManager } from '../../connection/session';
import { CHAT_TYPES } from '../../core/consts';
import { useDateTimeFormat } from '../../core/i18n';
import { MessageSearchStore, type SearchedChat } from '../../records/messages';
import { useRoom } from '../../records/rooms';
import { useUserDetail } from '../../records/users';
import { messageSearchTexts } from '../messageSearchTexts';
import { showFailure } from '../showFailure';

/**
 * Lowers the flag that the button in the heading raises. Unlike Escape in the input, it does not
 * call `reset`.
 */
const closeSearch = () => MessageSearchStore.getState().setIsInitialized(false);

function clearFilter(setter: 'setSenderId' | 'setDateRange'): void {
  MessageSearchStore.getState()[setter](undefined);
  // The cross just pressed vanishes together with its row, so the keyboard needs a new place.
  MessageSearchStore.getState().focusSearchInput();
}

interface FilterRowProps {
  picture: ReactNode;
  /** Absent while it is being read. The cross is there all the same. */
  title?: string;
  crossLabel: string;
  onCross(): void;
}

function FilterRow({ picture, title, crossLabel, onCross }: FilterRowProps) {
  // Until `isSlow` turns true, a row without a title shows nothing but its cross, so a quick
  // answer brings no flicker. An empty title counts as read; only `undefined` means that it is
  // still awaited.
  const isSlow = useDelayedAppearance(title === undefined, { minDisplay: 0 });
  return (
    <div className="message-search__row message-search__filter">
      {title === undefined ? isSlow && <Skeleton.Circle className="message-search__circle" /> : picture}
      <div className="message-search__lines">
        {title === undefined ? (
          isSlow && <Skeleton.Line />
        ) : (
          <span className="message-search__text message-search__name">{title}</span>
        )}
      </div>
      <IconButton aria-label={crossLabel} onClick={onCross}>
        <Icon.Cross size={24} />
      </IconButton>
    </div>
  );
}

const avatarOf = (src: string | undefined) => <AvatarContainer src={src} size={AVATAR_SIZE.LG} aria-hidden />;

function RoomFilter({ chat: { chatType, _id } }: { chat: SearchedChat }) {
  const { t } = messageSearchTexts();
  // A chat with oneself is shown as saved messages whatever its type. This comes first, because
  // `isPerson` depends on it.
  const isSaved = chatType === CHAT_TYPES.PERSONAL || _id === loginUserManager.getUserId();
  const isRoom = chatType === CHAT_TYPES.ROOM;
  const isPerson = !isSaved && (chatType === CHAT_TYPES.PRIVATE || chatType === CHAT_TYPES.PHONE);
  const onError = (error: Error) => showFailure(error, closeSearch);
  // Hooks must run in the same order on every render, so both are called for any chat, and the one
  // that does not apply gets no id.
  const { room } = useRoom({ roomId: isRoom ? _id : undefined, onError });
  const { userDetail: user } = useUserDetail({ _id: isPerson ? _id : undefined, onError });

  const cross = { crossLabel: t('close-search'), onCross: closeSearch };
  // The title is known at once here, so this row never shows a placeholder.
  if (isSaved) {
    const bookmark = <Icon.Bookmark type={ICON_TYPE.DOUBLE_COLOR} size={44} />;
    return <FilterRow picture={bookmark} title={t('search-chat-message-personal-chat')} {...cross} />;
  }
  if (isPerson) return <FilterRow picture={avatarOf(user?.avatar)} title={user?.name} {...cross} />;
  // Until the room has been read, the source is `undefined` and the title is missing, which gives
  // the placeholder. A chat that is neither saved, a person's nor a room gets no row at all.
  const picture = avatarOf(room && `room/${room.avatar.thumbnail.nameOnServer}`);
  return isRoom && <FilterRow picture={picture} title={room?.name} {...cross} />;
}

function SenderFilter() {
  const { t } = messageSearchTexts();
  const senderId = MessageSearchStore.use.senderId();
  const clear = () => clearFilter('setSenderId');
  // `showFailure` is handed `clear` here, and `closeSearch` in the chat's row: the search can go
  // on without a sender, but not without its chat.
  const { userDetail: user } = useUserDetail({ _id: senderId, onError: (error) => showFailure(error, clear) });
  if (!senderId) return null;
  // Stays `undefined` until the user has been read, so that the row does not show a sentence
  // without a name.
  const title = user && t('search-chat-message-from', { name: user.name });
  return <FilterRow picture={avatarOf(user?.avatar)} title={title} crossLabel={t('clear-sender')} onCross={clear} />;
}

function DateRangeFilter() {
  const { t } = messageSearchTexts();
  const { formatDate } = useDateTimeFormat();
  const { startDate, endDate } = MessageSearchStore.use.dateRange() ?? {};
  // Compared with `undefined` and not tested for truth, since 0 is a valid time in milliseconds.
  if (startDate === undefined || endDate === undefined) return null;
  return (
    <FilterRow
      picture={
        <span className="message-search__circle message-search__calendar">
          <Icon.CalendarBlank size={20} />
        </span>
      }
      title={t('search-chat-message-date-range', { startDate: formatDate(startDate), endDate: formatDate(endDate) })}
      crossLabel={t('clear-dates')}
      onCross={() => clearFilter('setDateRange')}
    />
  );
}

/**
 * The sender's and the dates' rows read the store themselves and return null when unset, so there
 * is no condition here.
 */
export function SearchDialogMessagesFilters({ chat }: { chat: SearchedChat }) {
  return (
    <div className="message-search__filters">
      <RoomFilter chat={chat} />
      <SenderFilter />
      <DateRangeFilter />
    </div>
  );
}
