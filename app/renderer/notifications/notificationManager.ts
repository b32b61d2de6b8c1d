import type Backbone from 'backbone';
import { leaveField, messageField } from '../components/focus';
import { loginUserManager } from '../connection/session';
import type { socketIOManager } from '../connection/socket';
import type { AppStateManager } from '../core/app-state';
import { attention } from '../core/attention';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { MESSAGE_TYPE, PAGE_NAMES } from '../core/consts';
import { isFirstMessageIdNewer } from '../core/helpers';
import type { LocalizationManager } from '../core/i18n';
import { injector } from '../core/injector';
import { log } from '../core/logging';
import { router } from '../core/navigation';
import type { localStorageManager } from '../core/storage';
import { route } from '../records/living';
import {
  deletedId,
  getMentionsFromEntities,
  isOwnReading,
  type MessageAttributes,
  MessageModel,
  type ReadNotice,
} from '../records/messages';
import {
  CLIENT_ACTION,
  CLIENT_MESSAGE,
  type ClientMessage,
  NOTIFICATION_TAG,
  type NotificationData,
} from './clientMessage';
import type { IncomeMessageNotificationDirector } from './content/IncomeMessageNotificationDirector';
import { NotificationBuilder, type NotificationRecord } from './content/NotificationBuilder';
import type { NotificationClient } from './display/NotificationClient';

const PERMISSION_REFUSED_KEY = 'notification.alert.permission';

const DIRECTOR_STEPS = new Map<unknown, Exclude<keyof IncomeMessageNotificationDirector, 'notificationData'>>([
  [MESSAGE_TYPE.TEXT, 'text'],
  [MESSAGE_TYPE.FILE, 'file'],
  [MESSAGE_TYPE.LOCATION, 'location'],
  [MESSAGE_TYPE.CONTACT, 'contact'],
  [MESSAGE_TYPE.STICKER, 'sticker'],
  [MESSAGE_TYPE.NERLODOCUMENT, 'nerloDocument'],
]);

/** The stored list lacks a chat that was muted on another device while the line was down; the message itself knows. */
function isMuted(message: MessageModel): boolean {
  return Boolean(message.get('muted')) || loginUserManager.isChatMuted(message.getChatId() ?? '');
}

/** A mention without a user calls on everybody. */
function mentionsUser(message: MessageModel): boolean {
  const ownId = loginUserManager.getUserId();
  return getMentionsFromEntities(message.get('entities')).some(({ userId }) => !userId || userId === ownId);
}

/** Whether the notification's message is still unread. */
function endsBefore({ roomID, maxMessageId, unreadCount }: Partial<ReadNotice>, shown: NotificationData): boolean {
  const id = shown.roomID === roomID && shown.messageToGo?._id;
  return Boolean(id && maxMessageId && unreadCount !== 0 && isFirstMessageIdNewer(id, maxMessageId));
}

/** Decides when the user is told of a message or a call, and takes the notice back when it is out of date. */
export class NotificationManager {
  /** From the window's loss of focus until the next click or key: a focus regained otherwise proves no attention. */
  unfocused = false;
  private notification?: NotificationClient;
  private appStateManager?: AppStateManager;
  private stops: (() => void)[] = [];

  init(
    _socket: typeof socketIOManager,
    _localization: LocalizationManager,
    _bookmarkService: unknown,
    storage: typeof localStorageManager,
    appStateManager: AppStateManager,
  ): void {
    window.addEventListener('blur', this.handleBlur);
    if (!('Notification' in window)) return;
    this.appStateManager = appStateManager;
    this.notification = injector.get('notification.client');
    this.listen(this.notification);
    if (this.notification.getPermission() !== 'granted') {
      this.notification
        .requestPermission()
        .then((answer) => answer === 'denied' && storage.setAsJson(PERMISSION_REFUSED_KEY, true))
        .catch((error) => log.error('The permission to notify was not asked', error));
    }
  }

  stopListening(): void {
    for (const stop of this.stops.splice(0)) stop();
  }

  needToShowNotification(): boolean {
    if (this.notification?.getPermission() !== 'granted') return false;
    // A page that loads anew behind another window hears of no loss of focus.
    const isElsewhere = this.unfocused || !document.hasFocus();
    return !attention.isPageInSight || isElsewhere || !attention.openRoomID;
  }

  handleNewMessage(record: MessageAttributes): void {
    const message = new MessageModel(record);
    try {
      if (!message.isIncoming() || !message.get('roomID')) return;
      if (isMuted(message) && !mentionsUser(message)) return;
      this.handleIncomingMessage(message);
    } finally {
      message.release();
    }
  }

  handleIncomingMessage(message: MessageModel): void {
    eventBus.trigger(APP_EVENTS.NEW_MISSED_MESSAGE);
    const step = DIRECTOR_STEPS.get(message.get('type'));
    if (!step || !this.needToShowNotification()) return;
    const builder = new NotificationBuilder();
    this.getIncomeMessageNotificationDirector()[step](builder, message);
    this.showNotification(builder.getResult());
  }

  handleIncomingCallRequest(conference: Backbone.Model): void {
    if (!this.needToShowNotification()) return;
    const builder = new NotificationBuilder();
    injector.get('notification.income.call.director').makeNotification(builder, conference);
    this.showNotification(builder.getResult());
    // A group call that is declined goes on, but rings no longer. Once only: later notices are not this call's.
    const close = () => {
      conference.off('change:status destroy', close);
      this.closeNotification(NOTIFICATION_TAG.CALL);
    };
    conference.on('change:status destroy', close);
  }

  /**
   * What comes into the open chat counts as read while the page is in sight, also behind another window. That reading must
   * not take the notification away from whoever looks elsewhere. Nor must the reading of what came before its message.
   */
  handleReadMessage(reading: Partial<ReadNotice> = {}): void {
    // Others have read what the user wrote, and the user may have seen nothing.
    if (!isOwnReading(reading)) return;
    const isLookedAt = attention.isLookingAt(reading.roomID);
    if (attention.isOpen(reading.roomID) && attention.isPageInSight && !isLookedAt) return;
    const shown = this.notification?.getData();
    if (shown && (isLookedAt || !endsBefore(reading, shown))) this.closeNotification(NOTIFICATION_TAG.MESSAGE);
  }

  handleConferenceAnswer(): void {
    this.closeNotification(NOTIFICATION_TAG.CALL);
  }

  handleGoToMessage({ action, data }: ClientMessage): void {
    const roomID = data?.roomID;
    if (action !== CLIENT_ACTION.CHAT_OPEN || !roomID) return;
    const { messageToGo } = data;
    // Also where the chat is open already, behind a photo, and in another section.
    attention.uncover();
    const isOnChats = router.showParams.currentPage === PAGE_NAMES.CHATS;
    const wasOpen = isOnChats && attention.isOpen(roomID);
    // The answer must go neither into the search or the dial pad nor into another chat that is still open.
    if (!wasOpen || document.activeElement !== messageField()) leaveField();
    if (!isOnChats) {
      this.appStateManager?.updateCurrentChatID(roomID);
      router.navigate('#chats');
    }
    // After the change of section: a dialog of this chat that goes with it stores its own position.
    this.appStateManager?.setChatScrollPosition(roomID, messageToGo);
    if (!isOnChats) return;
    channel('chats-channel').trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
    // An open dialog stays, and reads no stored position.
    if (wasOpen && messageToGo) eventBus.trigger(APP_EVENTS.GO_TO_MESSAGE, messageToGo, false);
  }

  showNotification(record: NotificationRecord): void {
    if (!this.notification) return;
    if (!record.options.silent) injector.get('sound.manager').notification();
    this.notification.showNotification(record);
  }

  getIncomeMessageNotificationDirector(): IncomeMessageNotificationDirector {
    return injector.get('notification.income.message.director');
  }

  closeNotification(tag?: string): void {
    this.notification?.closeNotification(tag);
  }

  private listen(client: NotificationClient): void {
    this.stopListening();
    this.stops = [
      client.followPermission(),
      route(channel('sw-channel'), { [CLIENT_MESSAGE]: (message) => this.handleGoToMessage(message) }),
      route(eventBus, {
        [APP_EVENTS.NEW_MESSAGE]: (record) => this.handleNewMessage(record),
        [APP_EVENTS.READ_MESSAGES]: (notice) => this.handleReadMessage(notice),
        [APP_EVENTS.DELETE_MESSAGE]: (deletion) => this.handleDeletion(deletedId(deletion)),
        // It may have been read on another device while the line was down: then no reading follows.
        [APP_EVENTS.APP_CURRENT_CHAT]: () => this.handleReturn(),
        [APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT]: () => this.closeNotification(NOTIFICATION_TAG.CALL),
        [APP_EVENTS.CONFERENCE_ANSWER_MINE]: () => this.handleConferenceAnswer(),
        [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: () => this.handleConferenceAnswer(),
      }),
      route(attention.events, { change: () => this.handleReturn() }),
      loginUserManager.onSessionEnd(() => this.closeNotification()),
    ];
    if (client.strategy) this.stops.push(client.strategy.listen());
  }

  private handleDeletion(messageId: string | undefined): void {
    const shown = this.notification?.getData()?.messageToGo;
    if (messageId && shown?._id === messageId) this.closeNotification(NOTIFICATION_TAG.MESSAGE);
  }

  /** A chat may have come in front of the user. A call's notification stands while the call rings. */
  private handleReturn(): void {
    const { roomID, messageToGo } = this.notification?.getData() ?? {};
    if (messageToGo && attention.isLookingAt(roomID)) this.closeNotification(NOTIFICATION_TAG.MESSAGE);
  }

  private readonly handleBlur = (): void => {
    this.unfocused = true;
    for (const act of ['click', 'keydown']) {
      document.addEventListener(act, this.handleAct, { capture: true, once: true });
    }
  };

  private readonly handleAct = (): void => {
    this.unfocused = false;
  };
}

export const notificationManager = new NotificationManager();
