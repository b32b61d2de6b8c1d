import type Backbone from 'backbone';
import { CONTEXT_MENU_WIDTH, ContextMenuComponent, ContextMenuModel, pointerOf } from '../../components/context-menu';
import { BaseView, View } from '../../components/view';
import { ask, untilEvent } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';
import { removeMember } from './changeMember';
import { conferenceEntries } from './conferenceEntries';
import { linkEntries } from './linkEntries';
import type { LinkMenuOptions, Member, MemberMenuEntry, MemberMenuOptions } from './MemberMenuEntry';
import { memberEntries } from './memberEntries';

/**
 * The menu of a member, of a conference's participant or of a room's link. Removing it closes the menu and a question
 * that is still open; a request that was sent still reports how it ended.
 */
@View({ className: 'group-members-menu-drop' })
export class GroupMembersMenuView extends BaseView<Backbone.Model, MemberMenuOptions | LinkMenuOptions> {
  getContextMenuItems(): MemberMenuEntry[] {
    const options: MemberMenuOptions | LinkMenuOptions = this.options;
    if (options.externalLinkMenu) return linkEntries(options);
    const entries = memberEntries(options, () => this.deleteUser(options.model));
    return options.isActiveConference ? [...entries, ...conferenceEntries(options)] : entries;
  }

  getAvailableContextMenuItems(): MemberMenuEntry[] {
    return this.getContextMenuItems().filter(({ isOffered }) => isOffered);
  }

  checkItemVisible(option: string): boolean {
    return this.getAvailableContextMenuItems().some((entry) => entry.option === option);
  }

  render(): this {
    const items = this.getAvailableContextMenuItems();
    if (items.length === 0) return this;
    const { $targetEl, event } = this.options;
    const model = new ContextMenuModel({ items, $targetEl, ...pointerOf(event), width: CONTEXT_MENU_WIDTH.MIDDLE });
    this.registerSubview('menu', new ContextMenuComponent({ model }).open());
    this.followRoles();
    return this;
  }

  /** What it offers depends on both roles; the question that it has asked, only on the viewer's. */
  private followRoles(): void {
    const { model, externalLinkMenu, getCurrentUser } = this.options;
    const roles = 'change:status change:userStatus change:room.userStatus';
    this.listenTo(model, roles, () => this.removeSubview('menu'));
    const viewer = externalLinkMenu ? model : getCurrentUser?.();
    if (viewer) this.listenTo(viewer, roles, () => this.remove());
  }

  private async deleteUser(member: Member): Promise<void> {
    const isSure = await ask({
      title: localizationManager.get('remove-user-from-chat-modal-title'),
      subtitle: member.get('name'),
      message: localizationManager.get('remove-user-from-chat-modal-message'),
      answers: [{ title: localizationManager.get('yes'), isDanger: true }],
      until: [untilEvent(this, 'remove'), untilEvent(member, 'destroy remove')],
    });
    if (isSure) removeMember(this.options.chatId ?? '', member);
  }
}
