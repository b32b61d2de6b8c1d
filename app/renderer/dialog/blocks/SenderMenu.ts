import {
  CONTEXT_MENU_POSITION,
  ContextMenuComponent,
  ContextMenuModel,
  pointerOf,
} from '../../components/context-menu';
import { tell } from '../../core/alerts';
import { USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { callUser } from '../../records/calls';
import { openChatWithUser } from '../../records/chats';
import { UserDetailService, type UserFields } from '../../records/users';

const ALERT_MS = 20_000;

/** What can be done with somebody whose message one sees. Only inner users have such a menu. */
export class SenderMenu {
  private view?: ContextMenuComponent;
  private isClosed = false;

  constructor(private readonly userId: string) {}

  async open($targetEl: JQuery, event: JQuery.TriggeredEvent): Promise<void> {
    const user = await this.askForSender();
    if (this.isClosed || user?.type !== USER_TYPES.DEFAULT) return;
    const items = [
      {
        option: 'open-chat',
        title: localizationManager.get('go-to-chat'),
        icon: { iconType: 'chat', iconNamespace: 'sidebar', iconClass: 'svg-icon__chat--fill svg-icon__chat--mini' },
        action: () => openChatWithUser(user),
      },
      {
        option: 'audio-call',
        title: localizationManager.get('call-up'),
        icon: { iconType: 'call', iconNamespace: 'dropMenu' },
        action: () => callUser(user),
      },
    ];
    const placement = { $targetEl, ...pointerOf(event), position: CONTEXT_MENU_POSITION.BOTTOM };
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
      void tell({ title, message, isAlert: true, duration: ALERT_MS });
    }
  }
}
