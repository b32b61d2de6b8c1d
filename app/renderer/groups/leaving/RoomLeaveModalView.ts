import $ from 'jquery';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { isAnyTrapInSight } from '../../components/focus';
import { BasePopupView, type PopupEvent, setButtonDisabled } from '../../components/popup';
import { View } from '../../components/view';
import { type RequestFailure, sendForm } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { ask } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { MIN_SERVER_VERSION, userStatus } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { localStorageManager } from '../../core/storage';
import { deleteRoomOf } from '../../records/calls';
import { type AnyChat, untilChatGoes } from '../../records/chats';
import { type RoomRecord, RoomService } from '../../records/rooms';
import template from './roomLeaveModal.hbs';
import { SuccessorListView } from './SuccessorListView';
import './RoomLeaveModalView.css';

const HTTP_UNAUTHORIZED = 401;

/** What it opens with, by who administers the group. */
export type LeaveVariant = 'render' | 'renderUsual' | 'renderSelectAdmin' | 'renderDeleteRoom';

/** Leaves a group or channel, and sees to it that an admin stays. Its chat need not be the open one. */
@View({ className: 'popup-layout', escapeEvent: 'roomLeaveModal', enterSubmittedEvent: 'roomLeaveModal' })
export class RoomLeaveModalView extends BasePopupView<
  AnyChat,
  { findVariant?: () => Promise<LeaveVariant | undefined> }
> {
  declare private isUsual: boolean;
  declare private skipWarning?: boolean;
  declare private isUniformLeave: boolean;
  declare private isLeaving?: boolean;
  /** The last attempt, whichever screen is open by now. */
  declare private hasFailed?: boolean;
  declare private isClosed?: boolean;
  declare private successors?: SuccessorListView;
  declare private letGo: () => void;

  initialize(): void {
    super.initialize();
    this.letGo = this.model.hold();
    this.isUniformLeave = compareAvailabilityFeatures(MIN_SERVER_VERSION.REMOVE_GROUP_UNIFORM);
    this.listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, this.handleChatUpdate);
    // Who administers the group no more, needs no successor and could name none.
    this.listenTo(
      this.model,
      'change:room.userStatus',
      () => this.model.hasAdmin() || this.isLeaving || this.renderUsual(),
    );
    this.listenTo(eventBus, APP_EVENTS.DELETE_ROOM, (room) => room?.roomID === this.model.roomID && this.remove());
    appStateManager.setCurrentContainer(true);
  }

  /** The warning to a sole admin. */
  render(): this {
    this.isUsual = false;
    const key = `room-leave-modal-sole-admin${this.kind === 'channel' ? '-channel' : ''}-alert`;
    this.draw({ title: `${key}-title`, message: `${key}-message`, isWarning: true });
    const viewValue = localizationManager.get('room-leave-modal-sole-admin-alert-checkbox');
    const model = new CheckboxInputModel({ viewValue, value: 'leave-group', isChecked: Boolean(this.skipWarning) });
    const checkbox = new CheckboxComponent({ model });
    this.listenTo(checkbox, 'checked', (isChecked: boolean) => {
      this.skipWarning = isChecked;
    });
    this.registerSubview('checkbox', checkbox);
    this.$('#skip-warnings').append(checkbox.render().el);
    this.nameAfterTitle();
    return this;
  }

  renderUsual(): void {
    const key = `room-leave-modal-leave-${this.kind}`;
    this.show({ title: `${key}-main-alert-title`, message: `${key}-alert-message`, leaveHook: 'js-leave-usual' });
  }

  renderSelectAdmin(): void {
    this.successors?.remove();
    const successors = new SuccessorListView({ model: this.model });
    this.successors = successors;
    this.listenTo(successors, 'choice', this.showReadiness);
    successors.load((hasContent) => {
      if (this.isClosed || this.successors !== successors) return;
      this.isLeaving = false;
      this.showReadiness();
      const isOpen = this.el.isConnected;
      if (hasContent && (isOpen || !isAnyTrapInSight())) this.showPicker(successors);
      // Unseen, it would still hold the keys.
      else if (!isOpen) this.remove();
    });
  }

  async renderDeleteRoom(): Promise<void> {
    const { model } = this;
    this.remove();
    const isSure = await ask({
      title: localizationManager.get('room-leave-modal-leave-group-main-alert-title'),
      subtitle: model.getChatInfo().title,
      message: localizationManager.get('room-leave-modal-sole-registered-admin-alert-message'),
      answers: [{ title: localizationManager.get('delete'), isDanger: true }],
      until: [untilChatGoes(model.roomID)],
    });
    if (isSure) deleteRoomOf(model);
  }

  @Event('click .js-close')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  handleEnterSubmit(event?: PopupEvent): void {
    event?.preventDefault();
    this.$('.button--primary')[0]?.click();
  }

  @Event('click .js-submit')
  handleSubmit(): void {
    // Each press would begin the wait for the list anew.
    if (this.$('.js-submit').attr('aria-busy') === 'true') return;
    if (this.skipWarning) localStorageManager.set(`skip_warnings_leave-group-${loginUserManager.getUserId()}`, 'true');
    this.showFailure(false);
    if (this.model.hasAdmin()) {
      this.$('.js-submit').attr('aria-busy', 'true');
      this.renderSelectAdmin();
    } else void this.leave(() => this.sendLeave(this.isUniformLeave ? [] : undefined));
  }

  @Event('click .js-leave-usual')
  handleLeaveUsual(): void {
    void this.leave(() => this.sendLeave());
  }

  @Event('click .js-leave')
  handleLeave(): void {
    const ids = [...(this.successors?.chosenIds ?? [])];
    if (ids.length === 0) return;
    void this.leave(() => {
      if (appStateManager.getCurrentChatID() === this.model.roomID) appStateManager.setCurrentDeletedChatID();
      return this.isUniformLeave ? this.sendLeave(ids) : this.handOverAndLeave(ids);
    });
  }

  remove(options?: unknown): this {
    if (this.isClosed) return this;
    this.isClosed = true;
    appStateManager.setCurrentContainer(false);
    this.successors?.remove();
    this.letGo();
    return super.remove(options);
  }

  protected get hasInput(): boolean {
    return !this.isLeaving && Boolean(this.successors?.chosenIds.size);
  }

  private get kind(): 'channel' | 'group' {
    return this.model.isReadOnlyChatWithout() ? 'channel' : 'group';
  }

  private get chatId(): string {
    return this.model.get('chatId') ?? '';
  }

  private show(screen: { title: string; message?: string; leaveHook: string }): void {
    this.isUsual = screen.leaveHook === 'js-leave-usual';
    this.removeSubviews();
    this.draw(screen);
    this.nameAfterTitle();
    if (!this.el.isConnected) $('#main-modal').append(this.el);
  }

  private draw(screen: object): void {
    const { title: name } = this.model.getChatInfo();
    this.$el.html(template({ ...screen, name, hasFailed: this.hasFailed }));
  }

  private showPicker(successors: SuccessorListView): void {
    this.show({ title: `room-leave-modal-leave-${this.kind}-alert-title`, leaveHook: 'js-leave' });
    this.$('.popup__subtitle').after(successors.el);
    successors.render();
    this.showReadiness();
  }

  private showReadiness(): void {
    setButtonDisabled(this.$('.js-leave'), !this.successors?.chosenIds.size);
    this.$('.button--primary').attr('aria-busy', String(Boolean(this.isLeaving)));
    // What is on its way can't be taken back.
    this.$('.js-close').text(localizationManager.get(this.isLeaving ? 'close' : 'cancel'));
  }

  private handleChatUpdate({
    roomID,
    usersCount,
    deletedUsers,
  }: Pick<RoomRecord, 'roomID' | 'usersCount' | 'deletedUsers'>): void {
    // One's own leave is an update too, and may well leave one member.
    if (roomID !== this.model.roomID || this.isLeaving) return;
    if (usersCount === 1) this.renderDeleteRoom();
    else if (deletedUsers) this.successors?.dropUsers([deletedUsers].flat());
  }

  private async leave(send: () => PromiseLike<unknown>): Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    this.showFailure(false);
    this.showReadiness();
    let failure: RequestFailure | undefined;
    const hasLeft = await sendForm({
      el: this.el,
      title: this.model.getChatInfo().title ?? undefined,
      send: async () => {
        // Closed, and to be sent again: it would be refused for as long as another question is due.
        if (this.isClosed && (await this.findOtherVariant())) {
          eventBus.trigger(APP_EVENTS.OPEN_LEAVE_GROUP, this.model);
          return true;
        }
        return send().then(
          () => true,
          (reason) => {
            failure = reason;
            appStateManager.resetCurrentDeletedChat();
            return false;
          },
        );
      },
      until: [untilChatGoes(this.model.roomID)],
    });
    if (hasLeft) this.remove();
    else if (!this.isClosed) await this.handlerError(failure);
  }

  /** The other administrator may have gone since the question was worked out, or somebody become one. */
  private async handlerError({ status }: Partial<RequestFailure> = {}): Promise<void> {
    const variant = status === HTTP_UNAUTHORIZED ? undefined : await this.findOtherVariant();
    if (this.isClosed) return;
    // Until that has its list, another press of this one would fail beside it.
    this.isLeaving = variant === 'renderSelectAdmin';
    this.showReadiness();
    if (status === HTTP_UNAUTHORIZED) return;
    this.showFailure(!variant);
    if (variant) this[variant]();
  }

  private async findOtherVariant(): Promise<LeaveVariant | undefined> {
    const variant = await this.options.findVariant?.().catch(() => undefined);
    return variant && this.isUsual !== (variant === 'renderUsual') ? variant : undefined;
  }

  private showFailure(hasFailed: boolean): void {
    this.hasFailed = hasFailed;
    this.$('.popup__error').prop('hidden', !hasFailed);
  }

  private sendLeave(newAdminIds?: string[]): PromiseLike<unknown> {
    return RoomService.leaveGroupChat(this.chatId, newAdminIds && { newAdminIds });
  }

  /** An older server takes no successors with the leave. */
  private async handOverAndLeave(ids: string[]): Promise<void> {
    const update = ids.map((id) => ({ id, status: userStatus.admin }));
    await RoomService.changeUsers(this.chatId, { update, disableSocketNotifications: true });
    await this.sendLeave();
    eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: this.model.roomID ?? '' });
  }
}
