import defaultAvatar from '../../../../assets/images/default-avatar.svg';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { injector } from '../../core/injector';
import { MESSAGE_DIRECTION, type MessageBlockModel } from '../../records/messages';
import template from './MessageBlockView.hbs';
import { SenderMenu } from './SenderMenu';
import './blocks.css';

/** A run of one sender's messages: the avatar, and the place for those of its rows that are near the view. */
@View({
  className: 'dialog-message',
  events: { 'click .js-user-icon': 'openProfile', 'contextmenu .js-user-icon': 'openMenu' },
})
export class MessageBlockView extends BaseView<MessageBlockModel> {
  declare holder: HTMLElement;
  declare private menu?: SenderMenu;

  initialize(): void {
    this.listenTo(this.model, 'change:user', this.showSender);
  }

  render(): this {
    const { direction, isLastMessageMineForward, userID = '' } = this.model.attributes;
    const isOnTheLeft = direction === MESSAGE_DIRECTION.INCOMING || isLastMessageMineForward;
    this.el.classList.add(`dialog-message--${isOnTheLeft ? 'incoming' : 'outgoing'}`);
    this.el.dataset.userId = userID;
    this.el.innerHTML = template({ hasAvatar: isOnTheLeft, canShowProfileUser: !isLastMessageMineForward });
    this.holder = this.el.lastElementChild as HTMLElement;
    this.showSender();
    return this;
  }

  openProfile(): void {
    const userId = this.model.get('userID');
    if (userId) eventBus.trigger(APP_EVENTS.APP_USER_PROFILE_MODAL, userId);
  }

  openMenu(event: JQuery.ContextMenuEvent): void {
    event.preventDefault();
    const { userID, direction } = this.model.attributes;
    if (!userID || direction !== MESSAGE_DIRECTION.INCOMING) return;
    this.menu?.close();
    this.menu = new SenderMenu(userID);
    void this.menu.open(this.$('.js-user-icon'), event);
  }

  leave(): void {
    this.menu?.close();
  }

  remove(): this {
    this.leave();
    return super.remove();
  }

  private showSender(): void {
    const picture = this.el.querySelector<HTMLImageElement>('.dialog-message__icon');
    if (!picture) return;
    const { avatar } = this.model.toJSON();
    picture.alt = this.model.get('user')?.name ?? '';
    const address = avatar ? `${injector.get('endpoint')}/avatar/${avatar}` : defaultAvatar;
    if (picture.getAttribute('src') === address) return;
    picture.addEventListener('error', () => picture.setAttribute('src', defaultAvatar), { once: true });
    picture.src = address;
  }
}
