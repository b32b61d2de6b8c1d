import { SwitchComponent, SwitchInputModel } from '../components/controls/switch';
import { BaseView } from '../components/view';
import { CASES } from '../core/consts';
import { getFormattedStrWithChatTypeCase } from '../core/helpers';
import type { AnyChat } from '../records/chats';
import type { AccessRequestCountModel, RoomModel, RoomUsersCollection } from '../records/rooms';

export interface StepOptions {
  model: RoomModel;
  isCreate: boolean;
  /** The room's own, while it is edited. */
  chat?: AnyChat;
  members?: RoomUsersCollection;
  excludeIds?: string[] | null;
  excludeRoomIds?: string[] | null;
  accessRequestsCount?: AccessRequestCountModel | null;
  setCurStep(step: number): void;
  handleAvatarChange(): void;
  handleUsersCollectionChange(count: number): void;
}

/** One screen of the group modal. It reads and writes the modal's record, and sends nothing. */
export class StepView extends BaseView<RoomModel, StepOptions> {
  /** With "group" or "channel" put in. */
  protected word(key: string, grammaticalCase: number = CASES.GENITIVE): string {
    return getFormattedStrWithChatTypeCase(this.model.get('readOnly'), key, grammaticalCase);
  }

  /** The members come page by page, and a slow server's last page late. */
  protected get membersCount(): number | undefined {
    return this.options.chat?.getUsersCount() || this.options.members?.length;
  }

  protected followMembersCount(show: () => void): void {
    this.listenTo(this.options.members, 'update reset', show);
    this.listenTo(this.options.chat, 'change:room.usersCount', show);
  }

  /** Behind the link that the room has. Nobody waits behind one that is still to be made. */
  protected get hasPendingRequests(): boolean {
    const isLinkNew = Boolean(this.model.getLink()?.new);
    return !this.options.isCreate && !isLinkNew && Number(this.options.accessRequestsCount?.get('count')) > 0;
  }

  /** Puts a switch where the template has `{{view name}}`. */
  protected placeSwitch(name: string, title: string, checked: unknown, onToggle: (isOn: boolean) => void) {
    const model = new SwitchInputModel({
      title,
      checked: Boolean(checked),
      classTitle: 'group-settings__title',
      onToggle,
    });
    const control = new SwitchComponent({ model });
    this.removeSubview(name);
    this.setSubview(name, control);
    this.renderSubview(name);
    return control;
  }

  protected slide(selector: string, isShown: unknown): void {
    this.$(selector).stop(true, true)[isShown ? 'slideDown' : 'slideUp']('fast');
  }
}
