import type { Notice, ShownNotice } from '../../api';
import { Emitter } from '../../common/Emitter';
import { ignore } from '../../common/promises';
import { pixelsOf, shrunkTo } from '../pixels';
import type { Bus, Endpoint } from './Bus';

export const NOTIFICATIONS: Endpoint = {
  destination: 'org.freedesktop.Notifications',
  path: '/org/freedesktop/Notifications',
  interface: 'org.freedesktop.Notifications',
};

class BusNotice extends Emitter<{ click: []; action: [index: number]; closed: [] }> implements ShownNotice {
  constructor(readonly close: () => void) {
    super();
  }
}

export class Notifications {
  private readonly shown = new Map<unknown, BusNotice>();

  private constructor(
    private readonly bus: Bus,
    private readonly readsMarkup: boolean,
  ) {}

  static async on(bus: Bus): Promise<Notifications> {
    const [capabilities] = await bus.call(NOTIFICATIONS, 'GetCapabilities');
    const notifications = new Notifications(bus, (capabilities as string[]).includes('body-markup'));
    const { shown } = notifications;
    await bus.onSignal(NOTIFICATIONS.interface, 'ActionInvoked', ([id, action]) => {
      if (action === 'default') shown.get(id)?.emit('click');
      else shown.get(id)?.emit('action', Number(action));
    });
    await bus.onSignal(NOTIFICATIONS.interface, 'NotificationClosed', ([id]) => {
      shown.get(id)?.emit('closed');
      shown.delete(id);
    });
    return notifications;
  }

  async show(sender: string, notice: Notice): Promise<ShownNotice> {
    const { title, body, icon, isSilent = false, clickLabel = '', actions = [] } = notice;
    const { bus } = this;
    const picture = icon?.png.length ? shrunkTo(await pixelsOf(icon), { width: 128, height: 128 }) : undefined;
    const imageData = picture && [picture.width, picture.height, picture.width * 4, true, 8, 4, picture.data];
    const hints = {
      'suppress-sound': bus.variant('b', isSilent),
      ...(imageData && { 'image-data': bus.variant('(iiibiiay)', imageData) }),
    };
    const text = this.readsMarkup
      ? body.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
      : body;
    const buttons = ['default', clickLabel, ...actions.flatMap((label, index) => [String(index), label])];
    const [id] = await bus.call(NOTIFICATIONS, 'Notify', [
      'susssasa{sv}i',
      sender,
      0,
      '',
      title,
      text,
      buttons,
      hints,
      -1,
    ]);
    const shown = new BusNotice(() => void bus.call(NOTIFICATIONS, 'CloseNotification', ['u', id]).catch(ignore));
    this.shown.set(id, shown);
    return shown;
  }
}
