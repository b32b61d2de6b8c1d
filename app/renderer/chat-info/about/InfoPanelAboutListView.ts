import { BaseView, View } from '../../components/view';
import type { RequestHandle } from '../../connection/rest';
import { Event } from '../../core/mvc';
import type { AnyChat } from '../../records/chats';
import infoPanelAboutListTemplate from './infoPanelAboutListTemplate.hbs';
import { openManager } from './openManager';

/** All that the server tells of a person. */
@View({ tagName: 'ul', className: 'info-panel-about__list' })
export class InfoPanelAboutListView extends BaseView<AnyChat> {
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
    this.request?.abort();
    if (managerId) this.request = openManager(managerId);
  }

  remove(): this {
    this.request?.abort();
    return super.remove();
  }
}
