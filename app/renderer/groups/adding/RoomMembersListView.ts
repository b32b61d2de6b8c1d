/*
 * Feeds a PeopleListView from a room's members collection. Updates, resets and changes of
 * isFetching go through showMembers, which hands over the present models with a loading and a
 * failure flag. When the list wants more, the collection is fetched again only if it counts as
 * failed.
 */
import { BaseView, View } from '../../components/view';
import type { RoomModel, RoomUsersCollection } from '../../records/rooms';
import { GroupUserItemView, PeopleListView } from '../rows';

/** The room's members as they are now, whoever joins or leaves while it is shown. */
@View({ className: 'users-list' })
export class RoomMembersListView extends BaseView<RoomModel, { members: RoomUsersCollection }> {
  declare private list: PeopleListView;

  initialize(): void {
    const { members } = this.options;
    this.list = new PeopleListView({
      createRow: (model) => new GroupUserItemView({ model, collection: members, chat: this.model }),
      onMoreWanted: () => this.hasFailed && members.fetchAll(),
    });
    this.setSubview('list', this.list);
    this.listenTo(members, 'update reset change:isFetching', this.showMembers);
  }

  render(): this {
    this.$el.append(this.list.el);
    this.showMembers();
    return this;
  }

  /** A room has one member at least. */
  private get hasFailed(): boolean {
    return this.options.members.length === 0 && !this.options.members.isFetching;
  }

  private showMembers(): void {
    const { models, isFetching } = this.options.members;
    // With 30 members loaded and a fetch running both flags are false; loading is reported only
    // while the collection is empty.
    this.list.show([...models], { isLoading: isFetching && models.length === 0, hasFailed: this.hasFailed });
  }
}
