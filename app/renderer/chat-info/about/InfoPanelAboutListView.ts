import { BaseView, View } from '../../components/view';
import type { RequestHandle } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { PAGE_NAMES } from '../../core/consts';
import { navigateToChats } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { router } from '../../core/navigation';
import { buildChatModel, findListedChat, toggleChatInfoPanel } from '../../records/chats';
import { privateRoomIdWith, UserDetailService, type UserFields } from '../../records/users';
import type { PanelChat } from '../PanelChat';
import infoPanelAboutListTemplate from './infoPanelAboutListTemplate.hbs';

/** All that the server tells of a person. */
@View({ tagName: 'ul', className: 'info-panel-about__list' })
export class InfoPanelAboutListView extends BaseView<PanelChat> {
  declare private request?: RequestHandle;

  initialize(): void {
    this.listenTo(this.model, 'change:userDetail', this.render);
  }

  render(): this {
    const rows = this.model.getChatInfo().personalInfo?.list ?? [];
    const list = rows.map((row) => ({ ...row, hasManager: String(row.class).toLowerCase() === 'manager' }));
    this.$el.html(infoPanelAboutListTemplate({ list }));
    return this;
  }

  @Event('click .js-manager')
  openManagerChat(): void {
    const managerId = this.model.getManagerId();
    if (!managerId) return;
    if (managerId === loginUserManager.getUserId()) {
      this.request?.abort();
      this.request = UserDetailService.getUserDetail(managerId, openOwnChat);
    } else {
      channel('chats-channel').trigger(APP_EVENTS.MANAGER_PROFILE_POPUP, managerId);
    }
  }

  remove(): this {
    this.request?.abort();
    return super.remove();
  }
}

function openOwnChat(me: UserFields): void {
  const listed = findListedChat(privateRoomIdWith(me));
  const chat = listed ?? buildChatModel({ attributes: me }).set({ isActive: false });
  if (router.showParams.currentPage === PAGE_NAMES.CALLS) appStateManager.updateCurrentChat(chat);
  channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  navigateToChats();
  toggleChatInfoPanel(false);
  if (!listed) chat.release();
}
