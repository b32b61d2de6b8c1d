/*
 * Draws the drawer of pinned messages: their count as the title, the list, and a button to unpin
 * all for those who may. Drawer takes its data and handlers from usePinnedMessagesDrawer and
 * mounts KeyboardHold just while it is open, so that mounting and unmounting stand for opening and
 * closing. The back button, Escape and the uncover event all go through closeDrawer.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { giveBack, isFocusLost, keyboardHolder, takeFocus } from '../../components/focus';
import { ComposeChildren } from '../../components/islands';
import { DialogDrawer, DialogWrapper } from '../../components/kit/frames';
import { useEscapeKey } from '../../components/kit/keys';
import { attention } from '../../core/attention';
import { createI18nModule } from '../../core/i18n';
import { MediaImageModalContext, MediaVideoModalContext } from '../../media';
import { MessageContextMenu, MessageList } from '../../messages';
import type { ChatModel } from '../../records/chats';
import { route } from '../../records/living';
import { useChatOfPins } from '../useChatOfPins';
import { closeDrawer, type FullPinList } from './FullPinList';
import { usePinnedMessagesDrawer } from './usePinnedMessagesDrawer';
import './drawer.css';

/**
 * The exact =0 wins over the plural forms, so a total of 0, which also stands for a list not yet
 * read, gives an empty title. In Russian 21 takes the form one, 3 takes few and 5 takes many.
 */
const drawerTexts = createI18nModule({
  'unpin-all-messages': { ru: 'Открепить все сообщения', en: 'Unpin all messages' },
  'pinned-messages-count': {
    ru: '{count, plural, =0 {} one {# закрепленное сообщение} few {# закрепленных сообщения} many {# закрепленных сообщений} other {# закрепленного сообщения}}',
    en: '{count, plural, =0 {} one {# pinned message} other {# pinned messages}}',
  },
});

/** The banner itself is left to those who cover the messages for another reason. */
const COVERED = '.dialog-heading, .js-pinned-messages-banner > *, .dialog-chat-wrapper, .dialog-keyboard';

/** The drawer covers the control that opened it: it takes the focus and Escape, and gives the focus back. */
function KeyboardHold() {
  const marker = useRef<HTMLElement>(null);
  useEscapeKey(closeDrawer);
  useEffect(() => route(attention.events, { uncover: closeDrawer }), []);
  // Before a question that closes along with the drawer gives the keyboard back to what has been covered.
  useLayoutEffect(() => {
    // The opener must be read before takeFocus moves the focus away from it. The drawer is found
    // as the parent of the hidden marker, so the marker has to stay directly inside the element
    // that is to be searched for a button.
    const [opener, drawer] = [keyboardHolder(), marker.current?.parentElement];
    const covered = drawer?.closest('.dialog')?.querySelectorAll(COVERED) ?? [];
    takeFocus(drawer?.querySelector('button'), { from: document.body, preventScroll: true });
    // Inert parts take neither focus nor clicks. The node list is static, so the cleanup frees the
    // same parts that were marked here.
    for (const part of covered) part.toggleAttribute('inert', true);
    return () => {
      for (const part of covered) part.toggleAttribute('inert', false);
      // The parts are freed first, because an inert opener could not take the focus. Focus that
      // has meanwhile moved to something outside the drawer is left where it is.
      if (isFocusLost() || drawer?.contains(document.activeElement)) giveBack(opener);
    };
  }, []);
  return <span hidden ref={marker} />;
}

interface PinnedMessagesProps {
  list: FullPinList;
  chat: ChatModel;
}

function Drawer({ list, chat }: PinnedMessagesProps) {
  const { t } = drawerTexts();
  const { mayUnpin } = useChatOfPins(chat);
  const drawer = usePinnedMessagesDrawer(list);
  return (
    <DialogDrawer
      className="pinned-drawer"
      isVisible={drawer.isPinnedMessagesDrawerOpen}
      onGoBack={closeDrawer}
      title={t('pinned-messages-count', { count: drawer.totalCount })}
    >
      {drawer.isPinnedMessagesDrawerOpen && <KeyboardHold />}
      <DialogWrapper.Body>
        <MessageList
          dataSource={drawer.dataSource}
          scrollContainerRef={drawer.scrollContainerRef}
          isLoading={drawer.isLoading}
          onLoadMoreTop={drawer.handleLoadMoreTop}
          isFetchingPrev={drawer.isFetchingNextPage}
        />
      </DialogWrapper.Body>
      {mayUnpin && (
        <DialogWrapper.Footer>
          <button type="button" className="pinned-drawer__unpin-all" onClick={drawer.handleUnpinAllMessaged}>
            {t('unpin-all-messages')}
          </button>
        </DialogWrapper.Footer>
      )}
    </DialogDrawer>
  );
}

export function PinnedMessages(props: PinnedMessagesProps) {
  return (
    <ComposeChildren>
      <MessageContextMenu />
      <MediaImageModalContext />
      <MediaVideoModalContext />
      <Drawer {...props} />
    </ComposeChildren>
  );
}
