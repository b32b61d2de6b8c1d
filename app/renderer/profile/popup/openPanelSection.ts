import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { PAGE_NAMES } from '../../core/consts';
import { router } from '../../core/navigation';
import { toggleChatInfoPanel } from '../../records/chats';
import { privateRoomIdWith, type UserFields } from '../../records/users';
import { goToChat } from '../goToChat';

const SECTIONS = {
  media: { open: APP_EVENTS.CHATS_MEDIA_OPEN, ready: APP_EVENTS.CHATS_MEDIA_OPENED },
  about: { open: APP_EVENTS.CHATS_ABOUT_OPEN, ready: APP_EVENTS.CHATS_ABOUT_OPENED },
  sharedChats: { open: APP_EVENTS.CHATS_SHARED_OPEN, ready: APP_EVENTS.CHATS_SHARED_OPENED },
};

export type PanelSection = keyof typeof SECTIONS;

/** Opens a section of the main window's info panel, and first the chat with this user unless it is open. */
export function openPanelSection(
  user: UserFields,
  section: PanelSection,
  click: JQuery.Event & { target: Element },
): void {
  const { open, ready } = SECTIONS[section];
  const roomID = privateRoomIdWith(user);
  // The section that reports may be another chat's, when this one never opened or has no such section.
  const ask = () => attention.isOpen(roomID) && channel('group-media').trigger(open, click);

  if (router.showParams.currentPage === PAGE_NAMES.CHATS && attention.isOpen(roomID)) {
    toggleChatInfoPanel(false);
    ask();
    return;
  }
  // Before going there: the chat is drawn at once. A section reports while the rest of its panel is still to come.
  eventBus.once(ready, () => queueMicrotask(ask));
  goToChat(user);
  toggleChatInfoPanel(false);
}
