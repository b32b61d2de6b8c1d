/*
 * Answers the page's requests to change badge styles, to learn the default ones and to see
 * previews. Each handler fetches BadgeService when its request arrives and passes on the style
 * alone.
 */
import { IpcBadgeEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { IpcMainInvokeMediator } from '../../shell/channels';
import { container, inject, injectable, TYPES } from '../../shell/container';
import { dataUrlOf } from '../pictures/dataUrlOf';

/** The service is built after its mediators. */
const badges = () => container.get(TYPES.BadgeService);

@injectable()
export class BadgeIpcMainInvokeMediator extends IpcMainInvokeMediator {
  constructor(@inject(TYPES.Logger) logger: Logger) {
    // Only arrow functions are built here; none of them asks the container for the service until a
    // request comes in.
    super(logger, [
      {
        name: IpcBadgeEvent.updateTrayBadgeStyle,
        // The service resolves to an icon object; the page gets it as a data URL, a plain string
        // that it can show as a picture.
        handler: (_from, { style }) => badges().updateTrayBadgeStyle(style).then(dataUrlOf),
      },
      {
        name: IpcBadgeEvent.updateTaskbarBadgeStyle,
        handler: (_from, { style }) => badges().updateTaskbarBadgeStyle(style).then(dataUrlOf),
      },
      { name: IpcBadgeEvent.getDefaultTrayBadgeStyle, handler: () => badges().defaultTrayBadgeStyle },
      { name: IpcBadgeEvent.getDefaultTaskbarBadgeStyle, handler: () => badges().defaultTaskbarBadgeStyle },
      { name: IpcBadgeEvent.getTrayPreview, handler: (_from, { style }) => badges().getTrayBadgePreview(style) },
      { name: IpcBadgeEvent.getTaskbarPreview, handler: (_from, { style }) => badges().getTaskbarBadgePreview(style) },
    ]);
  }
}
