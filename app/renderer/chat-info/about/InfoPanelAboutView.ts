import { BaseView, View } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import type { AnyChat } from '../../records/chats';
import type { ShowDetails } from '../details/InfoPanelDetailsView';
import aboutRows from './aboutRows.hbs';
import { InfoPanelAboutListView } from './InfoPanelAboutListView';
import infoPanelAboutTemplate from './infoPanelAboutTemplate.hbs';
import './about.css';

const SHORT_LIST = ['login', 'department'];

interface AboutOptions {
  showDetailsWrapper?: ShowDetails;
  isUserProfile?: boolean;
}

/** A room's description, or a person's first details. These may come after the panel is drawn. */
@View({ className: 'info-panel-about' })
export class InfoPanelAboutView extends BaseView<AnyChat, AboutOptions> {
  initialize(): void {
    this.listenTo(this.model, 'change:userDetail', this.fill);
    this.listenTo(channel('group-media'), APP_EVENTS.CHATS_ABOUT_OPEN, this.handleDetailedUser);
  }

  render(): this {
    this.$el.html(infoPanelAboutTemplate({}));
    this.fill();
    this.$el.toggleClass('info-panel-about--room', this.model.isRoomOrChannel());
    eventBus.trigger(APP_EVENTS.CHATS_ABOUT_OPENED);
    return this;
  }

  @Event('click .js-detailed-user')
  handleDetailedUser(): void {
    const { isUserProfile, showDetailsWrapper } = this.options;
    if (isUserProfile) return;
    showDetailsWrapper?.(localizationManager.get('about-user'), new InfoPanelAboutListView({ model: this.model }));
  }

  /** The button stays the same element: the focus comes back to it from the details. */
  private fill(): void {
    const { list = [], description: ownWords } = this.model.getChatInfo().personalInfo ?? {};
    const description = this.model.get('room')?.description ?? ownWords;
    const personalInfoList = list.filter((row) => SHORT_LIST.includes(row.class));
    this.$('.js-about-rows').html(aboutRows({ description, personalInfoList }));
    this.$('.js-detailed-user').prop('hidden', list.length === 0);
    this.el.hidden = !description && list.length === 0;
  }
}
