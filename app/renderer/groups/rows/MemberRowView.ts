/*
 * Adds a role badge and a menu to the person row. Click, key press and right click all end in
 * `activate`, which builds a new menu, keeps it as the 'menu' subview and renders it. Pointer and
 * focus go to `offerMenu` instead, which builds a passing menu just to learn whether it would have
 * items. Subclasses describe their room through `describeRoom`, which both the menu and the badge
 * use.
 */
import { loginUserManager } from '../../connection/session';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { getCallManager } from '../../records/calls';
import { type PersonModel, USER_TYPE } from '../../records/users';
import { groupTexts } from '../groupTexts';
import { GroupMembersMenuView } from '../member-menu/GroupMembersMenuView';
import template from './memberRowEnd.hbs';
import { isViewerGuest } from './memberTexts';
import { PersonRowView } from './PersonRowView';

/** A member with the badge of the role. The menu is worked out whenever it is wanted: rights change. */
export abstract class MemberRowView<Options> extends PersonRowView<Options> {
  declare protected roleClass: string;
  declare protected ownClass: string;

  protected abstract describeRoom(): { chatId?: string; isConference: boolean; isEdit: boolean };

  initialize(): void {
    super.initialize();
    this.$el.on('contextmenu', (event) => this.activate(event));
    this.$el.on('mouseenter focus', () => this.offerMenu());
  }

  render(): this {
    this.$el.toggleClass(this.ownClass, this.isOwn);
    return super.render();
  }

  protected get isOwn(): boolean {
    return this.model.id === loginUserManager.getUserId();
  }

  protected drawEnd(): string {
    const areBothGuests = isViewerGuest() && this.model.get('type') === USER_TYPE.EXTERNAL;
    return template({ hasMore: !areBothGuests, moreLabel: groupTexts().t('more') });
  }

  protected activate(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    event.stopPropagation();
    // The previous menu goes before the new one is made, so two are never kept at once.
    this.removeSubview('menu');
    const menu = this.createMenu(event);
    if (!menu) return;
    this.setSubview('menu', menu);
    menu.render();
  }

  protected showRole(): void {
    const status = this.model.get('status');
    // The speaker's role counts in a conference alone, and the administrator's comes before it: a
    // member with both shows as "admin", and a speaker in a room with regular calls has no badge.
    const isSpeaker = checkStatusSpeaker(status) && this.describeRoom().isConference;
    const role = checkStatusAdmin(status) ? 'admin' : isSpeaker && 'speaker';
    // Without a role the title is null, and jQuery then removes `aria-label` and `role`, so a
    // screen reader is not told of an empty image.
    const title = role ? localizationManager.get(`${role}-role`) : null;
    this.$('.js-user-role')
      .toggleClass(`${this.roleClass}--admin`, role === 'admin')
      .toggleClass(`${this.roleClass}--speaker`, role === 'speaker')
      .attr({ 'data-melbo-title': title ?? '', 'aria-label': title, role: title && 'img' });
  }

  private offerMenu(): void {
    const menu = this.createMenu();
    // The button is hidden both when there is no menu, as on the own row, and when the menu has no
    // items.
    this.$('.js-drop-down-menu').prop('hidden', !menu?.getAvailableContextMenuItems().length);
    // This menu was never shown or kept as a subview, so it has to be removed here.
    menu?.remove();
  }

  private createMenu(event?: JQuery.TriggeredEvent) {
    if (this.isOwn) return undefined;
    // The viewer is looked up at each call, so the menu sees rights as they are then. If the
    // viewer is not in the collection, the checks get an undefined status.
    const getCurrentUser = () => this.collection.get(loginUserManager.getUserId() ?? '') as PersonModel | undefined;
    return new GroupMembersMenuView({
      ...this.describeRoom(),
      model: this.model,
      event,
      isActiveConference: false,
      hasActiveCall: Boolean(getCallManager().getActiveCallRoomId()),
      $targetEl: this.$el,
      getCurrentUser,
      checkCurrentUserAdmin: () => checkStatusAdmin(getCurrentUser()?.get('status')),
      checkCurrentUserSpeaker: () => checkStatusSpeaker(getCurrentUser()?.get('status')),
    });
  }
}
