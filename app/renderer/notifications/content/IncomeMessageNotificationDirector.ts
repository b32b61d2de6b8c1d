import { config } from '../../core/config';
import { CHAT_TYPES } from '../../core/consts';
import { parseVcard } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { addressOnServer, type MessageModel } from '../../records/messages';
import { NOTIFICATION_TAG, type NotificationData } from '../clientMessage';
import type { NotificationBuilder } from './NotificationBuilder';

const senderOf = (message: MessageModel) => message.get('user')?.name ?? '';

function describe(message: MessageModel, kind: string, detail?: string): string {
  return `${senderOf(message)}: [${kind}]${detail ? ` - ${detail}` : ''}`;
}

/** Fills a builder for a message of each kind. All that it writes is plain text. */
export class IncomeMessageNotificationDirector {
  notificationData(message: MessageModel): { title: string; icon?: string; data: NotificationData } {
    const { senderChat, roomID, created, localID, _id, userID } = message.attributes;
    const thumbnail = senderChat?.avatar?.thumbnail?.nameOnServer;
    return {
      title: senderChat?.name ?? config.AppTitle,
      icon: thumbnail ? addressOnServer(`${config.APIEndpoint}/avatar/group/${thumbnail}`) : undefined,
      data: { roomID, messageToGo: { created, localID, _id, userID } },
    };
  }

  text(builder: NotificationBuilder, message: MessageModel): void {
    const sender = message.getChatType() === CHAT_TYPES.PRIVATE ? '' : senderOf(message);
    this.fill(builder, message, `${sender && `${sender}: `}${message.getMessage()}`);
  }

  file(builder: NotificationBuilder, message: MessageModel): void {
    const kind = message.getTypeFileName() || localizationManager.get('file');
    this.fill(builder, message, describe(message, kind, message.get('file')?.file?.originalName));
  }

  nerloDocument(builder: NotificationBuilder, message: MessageModel): void {
    const kind = localizationManager.getPluralisation('document-plural', 1);
    this.fill(builder, message, describe(message, kind, message.get('nerloDocument')?.name));
  }

  location(builder: NotificationBuilder, message: MessageModel): void {
    this.fill(builder, message, describe(message, localizationManager.get('location'), message.getMessage()));
  }

  contact(builder: NotificationBuilder, message: MessageModel): void {
    const { fullName } = parseVcard(message.get('message') ?? '');
    this.fill(builder, message, describe(message, localizationManager.get('contact'), fullName));
  }

  sticker(builder: NotificationBuilder, message: MessageModel): void {
    this.fill(builder, message, describe(message, localizationManager.get('sticker')));
  }

  private fill(builder: NotificationBuilder, message: MessageModel, body: string): void {
    const { title, icon, data } = this.notificationData(message);
    builder.setTitle(title).setBody(body).setData(data).setTag(NOTIFICATION_TAG.MESSAGE);
    builder.setRenotify(true).setSilent(Boolean(message.get('silent')));
    if (icon) builder.setIcon(icon);
  }
}
