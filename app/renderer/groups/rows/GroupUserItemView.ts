import { View } from '../../components/view';
import type { RoomModel } from '../../records/rooms';
import { MemberRowView } from './MemberRowView';

/** A member's row in the group modal. `chat` is the room as it is being edited. */
@View({ tagName: 'li', className: 'group-user__item', ownClass: 'group-user__item--me', roleClass: 'group-user__role' })
export class GroupUserItemView extends MemberRowView<{ chat: RoomModel }> {
  render(): this {
    this.el.id = `group-user-${this.model.id}`;
    return super.render();
  }

  protected describeRoom() {
    const { id, supportedCallTypes } = this.options.chat.attributes;
    return { chatId: id, isConference: Boolean(supportedCallTypes?.conference), isEdit: true };
  }
}
