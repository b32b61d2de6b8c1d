import { IpcEntryEvent, IpcNotificationEvent } from '../../../shared/channels/names';
import { NOTICE_TEXT_LIMIT, type NoticeSubject } from '../../../shared/records';
import { channel } from '../../core/bus';
import { hostIpc, listenToHost } from '../../core/host';
import { attempt } from '../../core/logging';
import { CLIENT_ACTION, CLIENT_MESSAGE, NOTIFICATION_TAG, type NotificationData } from '../clientMessage';
import type { NotificationRecord } from '../content/NotificationBuilder';
import { drawNoticeIcon } from './drawNoticeIcon';
import type { NotificationStrategy } from './NotificationStrategy';

const STANDING_KEY = 'standingNotification';

/** The desktop takes no half of an emoji. */
const asNoticeText = (text = '') => text.slice(0, NOTICE_TEXT_LIMIT).replace(/\p{Cs}/gu, '');

function handleClick({ tag, data }: NoticeSubject): void {
  if (tag === NOTIFICATION_TAG.CALL)
    channel('sw-channel').trigger(CLIENT_MESSAGE, { action: CLIENT_ACTION.CALL_ACCEPT });
  if (tag !== NOTIFICATION_TAG.MESSAGE) return;
  hostIpc.send(IpcEntryEvent.appFocus, 'true');
  window.focus();
  channel('sw-channel').trigger(CLIENT_MESSAGE, { action: CLIENT_ACTION.CHAT_OPEN, data });
}

/** Of another one than a message's no more is known than that it may be there: a call may have ended meanwhile. */
function recallSubject(): NoticeSubject {
  const kept = sessionStorage.getItem(STANDING_KEY);
  return kept ? JSON.parse(kept) : { data: {} };
}

/**
 * One notification at a time, shown by the host. The engine's own bear the engine's name and logo,
 * so they serve only where the host can show none.
 */
export class NonPersistenceNotification implements NotificationStrategy {
  private current?: NotificationRecord;
  private engineNotification?: Notification;
  /** The host's notification outlives a reload of the page. */
  private inherited?: NoticeSubject = recallSubject();

  async show(record: NotificationRecord): Promise<void> {
    this.inherited = undefined;
    this.close();
    this.current = record;
    const { body, icon, tag, data } = record.options;
    if (tag === NOTIFICATION_TAG.MESSAGE) sessionStorage.setItem(STANDING_KEY, JSON.stringify({ tag, data }));
    try {
      const iconBase64 = await drawNoticeIcon(icon);
      if (this.current !== record) return;
      const notice = {
        title: asNoticeText(record.title),
        body: asNoticeText(body),
        iconBase64,
        subject: { tag, data },
      };
      await hostIpc.invoke(IpcNotificationEvent.show, notice);
    } catch {
      if (this.current === record) attempt('The notification was not shown', () => this.showInEngine(record));
    }
  }

  close(tag?: string): void {
    // The end of a call leaves the notification of an unread message, and the reading of a chat that of a ringing call.
    const standing = this.current?.options ?? this.inherited;
    if (tag && standing?.tag && standing.tag !== tag) return;
    if (this.current || this.inherited) hostIpc.send(IpcNotificationEvent.close);
    this.inherited = undefined;
    sessionStorage.removeItem(STANDING_KEY);
    this.engineNotification?.close();
    this.engineNotification = undefined;
    this.current = undefined;
  }

  getData(): NotificationData | undefined {
    return (this.current?.options ?? this.inherited)?.data;
  }

  listen(): () => void {
    return listenToHost(IpcNotificationEvent.clicked, handleClick);
  }

  private showInEngine({ title, options }: NotificationRecord): void {
    this.engineNotification = new Notification(title, options);
    this.engineNotification.addEventListener('click', () => handleClick(options));
  }
}
