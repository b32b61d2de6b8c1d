/*
 * Fills in what the shared member row leaves open for the members panel: the name, the line below
 * it and the facts about the room. The room is read from the chat record when asked for, so the
 * badge and the menu go by its current call types.
 */
import { View } from '../../components/view';
import { CONFERENCE_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { AnyChat } from '../../records/chats';
import { MemberRowView } from './MemberRowView';
import { getDisplayedUserStatus } from './memberTexts';

/** A row of the members panel. `collection` holds the room's members, the viewer among them. */
@View({ tagName: 'li', className: 'group-member', ownClass: 'group-member--current', roleClass: 'group-member__role' })
export class GroupMemberView extends MemberRowView<{ chat: AnyChat }> {
  initialize(): void {
    super.initialize();
    // The speaker badge depends on the room's call types as well as on the member's status, which
    // the base class listens to already.
    this.listenTo(this.options.chat, 'change:room.supportedCallTypes', this.showRole);
  }

  protected getName(): string {
    return this.isOwn ? `(${localizationManager.get('me')}) ${super.getName()}` : super.getName();
  }

  protected getUserDesc(): string {
    return getDisplayedUserStatus(this.model.attributes);
  }

  protected describeRoom() {
    const { chatId, room } = this.options.chat.attributes;
    const isConference = Boolean(room?.supportedCallTypes?.includes(CONFERENCE_TYPES.CONFERENCE));
    return { chatId, isConference, isEdit: false };
  }
}
