/*
 * Fills a notification builder with the details of an incoming call. Title, text, tag and room go
 * in whatever the display strategy is, the icon only if there is an avatar, and the buttons only
 * for persistent notifications. The builder is changed in place and nothing is returned.
 */
import type Backbone from 'backbone';
import { config } from '../../core/config';
import { addressOnServer } from '../../records/messages';
import { CLIENT_ACTION, NOTIFICATION_TAG } from '../clientMessage';
import type { NotificationClient } from '../display/NotificationClient';
import { PersistenceNotification } from '../display/PersistenceNotification';
import type { NotificationBuilder } from './NotificationBuilder';

export class IncomeCallNotificationDirector {
  constructor(private readonly client: NotificationClient) {}

  makeNotification(builder: NotificationBuilder, conference: Backbone.Model): void {
    const { name, avatar, roomID } = conference.attributes;
    const { localizationManager, strategy } = this.client;
    builder.setTitle(name ?? '').setBody(localizationManager.get('incoming-call'));
    // All calls share one tag, so a newer call's notification replaces the one before. Requiring
    // interaction asks the system to keep it visible until the user responds.
    builder.setTag(NOTIFICATION_TAG.CALL).setData({ roomID }).setRequireInteraction(true);
    if (avatar) builder.setIcon(addressOnServer(`${config.APIEndpoint}/avatar/${avatar}`));
    // The engine refuses buttons on a notification of the page.
    if (!(strategy instanceof PersistenceNotification)) return;
    builder.setActions([
      { action: CLIENT_ACTION.CALL_CANCEL, icon: '', title: localizationManager.get('call-notification-reject') },
      { action: CLIENT_ACTION.CALL_ACCEPT, icon: '', title: localizationManager.get('call-notification-answer') },
    ]);
  }
}
