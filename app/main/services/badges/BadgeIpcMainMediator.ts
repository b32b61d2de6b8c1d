/*
 * Connects the page's badge messages to BadgeService: new counts, the sign-out, and the reading of
 * the current styles and the kind of count. Only the counts, the sign-out and the choice of the
 * kind change anything.
 */
import { IpcBadgeEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { ApplicationStateServiceEvent, IpcMainMediator } from '../../shell/channels';
import { container, inject, injectable, TYPES } from '../../shell/container';

/** The service is built after its mediators. */
const badges = () => container.get(TYPES.BadgeService);

@injectable()
export class BadgeIpcMainMediator extends IpcMainMediator {
  constructor(@inject(TYPES.Logger) logger: Logger) {
    super(logger, [
      { name: IpcBadgeEvent.updateBadgeCount, handler: (_from, counters) => badges().updateBadgeCount(counters) },
      { name: ApplicationStateServiceEvent.userLoggedOut, handler: () => badges().disableBadge() },
      {
        name: IpcBadgeEvent.getTrayBadgeStyle,
        handler: () => (badges().isSupportSettingUpTrayIcon ? badges().trayBadgeStyle : null),
      },
      {
        name: IpcBadgeEvent.getTaskbarBadgeStyle,
        // Null tells the page that there is no such icon to style. On macOS this is the answer, as
        // the dock shows a text instead.
        handler: () => (badges().isSupportSettingUpTaskbarIcon ? badges().taskbarBadgeStyle : null),
      },
      { name: IpcBadgeEvent.getBadgeInfoType, handler: () => badges().badgeInfoType },
      {
        name: IpcBadgeEvent.setBadgeInfoType,
        handler: (_from, { type }) => {
          badges().badgeInfoType = type;
          // Read back from the service, so the page learns the value that now holds.
          return badges().badgeInfoType;
        },
      },
    ]);
  }
}
