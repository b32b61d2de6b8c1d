import { CONTEXT_MENU_POSITION, ContextMenuComponent, ContextMenuModel } from '../../components/context-menu';
import { ConfirmModalView } from '../../components/popup';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CALL_MEDIA_TYPES, CHAT_TYPES, PAGE_NAMES, USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { router } from '../../core/navigation';
import { findCallManager } from '../../records/calls';
import { buildChatModel, findListedChat } from '../../records/chats';
import { privateRoomIdWith, UserDetailService, type UserFields } from '../../records/users';

const ALERT_MS = 20_000;

function openChatWith(user: UserFields): void {
  const { currentPage } = router.showParams;
  if (currentPage !== PAGE_NAMES.CHATS && currentPage !== PAGE_NAMES.CALLS) return;
  const listed = findListedChat(privateRoomIdWith(user));
  const chat = listed ?? buildChatModel({ attributes: user }).set({ isActive: false });
  if (currentPage === PAGE_NAMES.CALLS) appStateManager.updateCurrentChat(chat);
  channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  if (currentPage === PAGE_NAMES.CALLS) router.navigate(PAGE_NAMES.CHATS, { replace: true });
  // It lives on as the current chat.
  if (!listed) chat.release();
}

function call(user: UserFields): void {
  const thumbnail = user.avatar?.thumbnail?.nameOnServer;
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, {
    userInitiate: loginUserManager.getUserId(),
    typeMedia: CALL_MEDIA_TYPES.AUDIO,
    typeUnion: CHAT_TYPES.PRIVATE,
    roomID: privateRoomIdWith(user),
    usersCount: 2,
    avatar: thumbnail ? `user/${thumbnail}` : null,
    name: user.name,
    targetID: user._id,
    isExternal: false,
  });
}

/** What can be done with somebody whose message one sees. Only inner users have such a menu. */
export class SenderMenu {
  private view?: ContextMenuComponent;
  private isClosed = false;

  constructor(private readonly userId: string) {}

  async open($targetEl: JQuery, { clientX, clientY }: { clientX?: number; clientY?: number }): Promise<void> {
    const user = await this.askForSender();
    if (this.isClosed || user?.type !== USER_TYPES.DEFAULT) return;
    const items = [
      {
        option: 'open-chat',
        title: localizationManager.get('go-to-chat'),
        icon: { iconType: 'chat', iconNamespace: 'sidebar', iconClass: 'svg-icon__chat--fill svg-icon__chat--mini' },
        action: () => openChatWith(user),
      },
      {
        option: 'audio-call',
        title: localizationManager.get('call-up'),
        icon: { iconType: 'call', iconNamespace: 'dropMenu' },
        action: () => call(user),
      },
    ].filter(({ option }) => option !== 'audio-call' || findCallManager());
    const placement = { $targetEl, cursorPosition: { clientX, clientY }, position: CONTEXT_MENU_POSITION.BOTTOM };
    this.view = new ContextMenuComponent({ model: new ContextMenuModel({ items, ...placement }) }).open();
  }

  close(): void {
    this.isClosed = true;
    this.view?.remove();
  }

  private async askForSender(): Promise<UserFields | undefined> {
    try {
      return await new Promise((resolve, reject) =>
        UserDetailService.getUserDetail(this.userId, resolve).catch(reject),
      );
    } catch (error) {
      log.error('It is not possible to request user data', error);
      if (this.isClosed) return;
      const [title, message] = [localizationManager.get('error'), localizationManager.get('something-went-wrong')];
      new ConfirmModalView({ title, message, isAlert: true, duration: ALERT_MS }).open();
    }
  }
}
