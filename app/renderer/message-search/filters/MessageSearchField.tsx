/*
 * Draws the search input with its buttons for a sender and a range of dates. Keyword, sender and
 * dates live in `MessageSearchStore`, while the typed text, the focus and the open picker are
 * local. After a choice the store is asked for the focus, and an effect here answers by moving the
 * keyboard back to the input. On leaving, the field closes the calendar and returns the keyboard
 * to whoever held it before.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { giveBack, isFocusLost, keyboardHolder, takeFocus } from '../../components/focus';
import { useLoadedModule } from '../../components/islands';
import { IconButton } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { INPUT_TYPE, SearchField } from '../../components/kit/inputs';
import { MODAL_TYPE, ModalsStore } from '../../components/kit/modals';
import { headerHits } from '../../contacts';
import { CHAT_TYPES } from '../../core/consts';
import { MessageSearchStore, type SearchedChat } from '../../records/messages';
import { USER_TYPE } from '../../records/users';
import { messageSearchTexts } from '../messageSearchTexts';

/**
 * Defined outside the component, so that each render passes the same function to
 * `useLoadedModule`.
 */
const loadPickers = () => import('./senderPickers');

const NEVER_WRITE = [USER_TYPE.PHONE, USER_TYPE.EXTERNAL_PHONE];

function chooseDates(): void {
  const { setDateRange, focusSearchInput } = MessageSearchStore.getState();
  ModalsStore.getState()
    .openModal(MODAL_TYPE.CALENDAR_DATE_RANGE, { minDate: new Date(2000, 0, 1), maxDate: new Date() })
    .then(
      ({ startDate, endDate }) => {
        // The store keeps the dates as milliseconds. If the dialog's promise is rejected, no range
        // is set and the focus is not asked for.
        setDateRange({ startDate: startDate.getTime(), endDate: endDate.getTime() });
        focusSearchInput();
      },
      () => setDateRange(undefined),
    );
}

/** The keyword is trimmed. Shown as it is, it would take the blank away from somebody who pauses between two words. */
function useKeywordText() {
  const keyword = MessageSearchStore.use.keyword() ?? '';
  const [typed, setTyped] = useState(keyword);
  const onChange = (text: string) => {
    setTyped(text);
    MessageSearchStore.getState().setKeyword(text);
  };
  // After `foo ` the store holds `foo`; both are equal once trimmed, so the blank stays visible.
  // If the store is then reset to nothing, they differ, and the field follows the store.
  return { value: typed.trim() === keyword ? typed : keyword, onChange };
}

export function MessageSearchField({ chat: { chatType, _id } }: { chat: SearchedChat }) {
  const { t } = messageSearchTexts();
  const text = useKeywordText();
  const senderId = MessageSearchStore.use.senderId();
  const dateRange = MessageSearchStore.use.dateRange();
  const focusTime = MessageSearchStore.use.focusInputTimestamp();
  const input = useRef<HTMLInputElement>(null);
  const [hasFocus, setHasFocus] = useState(false);
  const [isPickerOpen, setPickerOpen] = useState(false);
  const isActive = hasFocus || Boolean(text.value.trim());

  useEffect(() => {
    // The time is 0 until somebody asks for the focus. Each new time runs the effect again, which
    // a plain flag that stays true would not do.
    if (focusTime > 0) takeFocus(input.current, { from: document.body });
  }, [focusTime]);

  // The page's own dialog would stand over the sign-in when the session ends.
  useEffect(() => () => ModalsStore.getState().closeModal(MODAL_TYPE.CALENDAR_DATE_RANGE), []);

  // The initializer runs once, during the first render and thus before the effects can move the
  // focus to the input.
  const [opener] = useState(keyboardHolder);
  useEffect(
    () => () => {
      // If the user has already moved the keyboard elsewhere, it is left there.
      if (isFocusLost()) giveBack(opener);
    },
    [opener],
  );
  /** In an empty field Escape ends the search, and not the chat beside it. */
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    // With text in the field, Escape passes on untouched. The raw value is tested, so a single
    // blank counts as text too.
    if (event.key !== 'Escape' || event.currentTarget.value) return;
    event.preventDefault();
    event.stopPropagation();
    MessageSearchStore.getState().reset();
  };

  // Called without an id, it clears the sender. Closing the picker does just that, and loses
  // nothing, as its button is offered only while no sender is set.
  const chooseSender = (userId?: string) => {
    setPickerOpen(false);
    MessageSearchStore.getState().setSenderId(userId);
    MessageSearchStore.getState().focusSearchInput();
  };
  const pickers = useLoadedModule(loadPickers, true);
  // `onClose` is wrapped so that nothing the dialog may pass to it is taken for a user's id.
  const picker = { isOpen: isPickerOpen, onSelect: chooseSender, onClose: () => chooseSender() };

  // A button goes away once its filter is set; the filter can then be removed in its own row. A
  // personal chat offers no choice of sender.
  const buttons = (
    <>
      {!senderId && chatType !== CHAT_TYPES.PERSONAL && (
        <IconButton aria-label={t('choose-sender')} onClick={() => setPickerOpen(true)}>
          <Icon.Participant size={18} />
        </IconButton>
      )}
      {!dateRange && (
        <IconButton aria-label={t('choose-dates')} onClick={chooseDates}>
          <Icon.CalendarBlank size={18} />
        </IconButton>
      )}
    </>
  );

  // `_id` names the room in rooms and groups, and the partner in other chats, hence two pickers.
  // Until their module has loaded, neither is there, but a click is kept in `isPickerOpen` and
  // takes effect afterwards.
  return (
    <div className="message-search-field">
      <SearchField
        {...text}
        placeholder={t('search-input-placeholder')}
        inputRef={input}
        inputProps={{ 'aria-label': t('search-chat-messages-found', { count: null }), onKeyDown: handleKey }}
        active={isActive}
        // At rest the usual grey would be lost on the header, which has the same colour.
        inputType={isActive ? INPUT_TYPE.DEFAULT : INPUT_TYPE.OUTLINED}
        endOnFocus={buttons}
        onFocusChange={setHasFocus}
        hits={headerHits}
      />
      {pickers &&
        (chatType === CHAT_TYPES.ROOM || chatType === CHAT_TYPES.GROUP ? (
          <pickers.SelectParticipantInRoomChatModal roomId={_id} excludeUserTypes={NEVER_WRITE} {...picker} />
        ) : (
          <pickers.SelectParticipantInPersonalChatModal partnerId={_id} {...picker} />
        ))}
    </div>
  );
}
