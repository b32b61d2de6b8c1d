import { SearchComponent, SearchInputModel } from '../../components/controls/search';
import { Hits, keepSearching } from '../../components/hits';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import type { CallTypeFlags, RoomUsersCollection } from '../../records/rooms';
import { type PersonModel, USER_STATUS, type UserExclusions, type UsersCollection } from '../../records/users';
import { GroupUserSelectItemView } from '../rows/GroupUserSelectItemView';
import { PeopleListView } from '../rows/PeopleListView';
import { type Candidates, contactCandidates, roomCandidates } from './Candidates';

interface Options extends UserExclusions {
  room: { chatId?: string; chatType?: number; readOnly?: number; supportedCallTypes?: string | CallTypeFlags };
  /** The owner's. It gets copies, which outlast searches and this list. */
  selectedUsers: UsersCollection;
  /** Whoever joins the room meanwhile is offered no more. */
  members?: RoomUsersCollection;
  /** Takes the copy out of `selectedUsers`. */
  handleUserUnselected(user: PersonModel): void;
  /** Lists the room's members instead of the organisation's people. */
  isGroupUsersList?: boolean;
  isSelectAllByDefault?: boolean;
}

/** Picks people out of a long list, by mouse, or by searching and then the arrows and Enter. */
@View({ className: 'users-list' })
export class UsersListView extends BaseView<undefined, Options> {
  declare private list: PeopleListView;
  declare private everybody: Candidates;
  declare private found?: Candidates;
  declare private foundFor: string;
  declare private hits: Hits<PersonModel>;
  /** While it is there, people are picked as they come, except these: the user has unpicked them. */
  declare private spared?: Set<unknown>;

  initialize(): void {
    const { selectedUsers, members, isGroupUsersList, isSelectAllByDefault, room } = this.options;
    const onUserSelection = (user: PersonModel) => this.toggleUserSelection(user);
    const { readOnly, supportedCallTypes } = room;
    this.list = new PeopleListView({
      createRow: (model) =>
        new GroupUserSelectItemView({ model, onUserSelection, isGroupUsersList, readOnly, supportedCallTypes }),
      onMoreWanted: () => this.fetchNextPageUsers(),
    });
    this.setSubview('list', this.list);
    keepSearching(this.list.el);
    if (isSelectAllByDefault) this.spared = new Set();
    this.everybody = this.createCandidates();
    this.hits = new Hits<PersonModel>({
      mark: (user, isMarked) => user.set({ isHighLighted: isMarked }),
      reveal: (user) => this.list.bringIntoSight(this.people.indexOf(user)),
      pick: (user) => this.pickByName(user),
    });

    this.listenTo(selectedUsers, 'add', ({ id }) => this.mirror(id));
    this.listenTo(selectedUsers, 'remove', ({ id }) => {
      this.spared?.add(id);
      this.mirror(id);
    });
    this.listenTo(selectedUsers, 'reset', () => this.everyListed.map(({ id }) => this.mirror(id)));
    this.listenTo(members, 'update reset', this.showPeople);
  }

  render(): this {
    this.$el.append(this.list.el);
    this.fetchNextPageUsers();
    return this;
  }

  fetchNextPageUsers(): void {
    this.shown.loadMore();
  }

  /** The search box of this list. Its owner places it. */
  createSearch(): SearchComponent {
    const onSearch = (text?: string) => this.handleSearch(text);
    return new SearchComponent({
      model: new SearchInputModel({ onSearch, onCancel: () => onSearch(), hits: this.hits }),
    });
  }

  /** Without a text the whole list is back, as far as it was loaded. */
  handleSearch(text = ''): void {
    if (!text && !this.found) return;
    this.dropFound();
    this.foundFor = text;
    if (text) this.found = this.createCandidates(text);
    this.list.show([], { isLoading: true });
    this.list.bringIntoSight(0);
    this.showPeople();
  }

  toggleUserSelection(user: PersonModel): void {
    const picked = this.options.selectedUsers.get(user.id ?? '');
    if (picked) this.options.handleUserUnselected(picked.set({ isSelected: false }));
    else this.pick(user);
  }

  selectAll(): void {
    this.spared = new Set();
    for (const user of this.everyListed) this.pick(user);
  }

  resetAll(): void {
    this.spared = undefined;
  }

  remove(options?: unknown): this {
    this.dropFound();
    this.everybody.release();
    return super.remove(options);
  }

  private get shown(): Candidates {
    return this.found ?? this.everybody;
  }

  private get people(): PersonModel[] {
    const { members } = this.options;
    return this.shown.users.filter((user) => isSomebodyElse(user) && !members?.has(user.id ?? ''));
  }

  private get everyListed(): PersonModel[] {
    return [...this.everybody.users.models, ...(this.found?.users.models ?? [])];
  }

  private createCandidates(text?: string): Candidates {
    const { isGroupUsersList, room, excludeIds, excludeRoomIds } = this.options;
    const candidates = isGroupUsersList
      ? roomCandidates(room, text)
      : contactCandidates({ excludeIds, excludeRoomIds }, text);
    this.listenTo(candidates.users, {
      add: this.welcome,
      'change:status': this.takeRole,
      progress: () => candidates === this.shown && this.showPeople(),
    });
    return candidates;
  }

  private dropFound(): void {
    if (!this.found) return;
    this.hits.show();
    this.stopListening(this.found.users);
    this.found.release();
    this.found = undefined;
  }

  private welcome(user: PersonModel): void {
    // Outside a room the field is no role.
    if (!this.options.isGroupUsersList) user.set({ status: USER_STATUS.USUAL }, { silent: true });
    if (this.spared && !this.spared.has(user.id)) this.pick(user);
    if (this.options.selectedUsers.has(user.id ?? '')) this.mirror(user.id);
  }

  private pick(user: PersonModel): void {
    const { selectedUsers } = this.options;
    this.spared?.delete(user.id);
    if (isSomebodyElse(user) && !selectedUsers.has(user.id ?? ''))
      selectedUsers.add({ ...user.attributes, isSelected: true });
  }

  private takeRole(user: PersonModel): void {
    const picked = this.options.selectedUsers.get(user.id ?? '');
    if (!picked) return;
    picked.set({ status: user.getUserStatus() });
    this.mirror(user.id);
  }

  /** A person may be listed twice, in the whole list and among the hits: both show what the picked copy holds. */
  private mirror(id: PersonModel['id']): void {
    const picked = this.options.selectedUsers.get(id ?? '');
    const state = { isSelected: Boolean(picked), status: picked?.getUserStatus() ?? USER_STATUS.USUAL };
    for (const candidates of [this.everybody, this.found]) candidates?.users.get(id ?? '')?.set(state);
  }

  private showPeople(): void {
    const { people, shown } = this;
    this.list.show(people, { isLoading: shown.isLoading, hasFailed: shown.hasFailed, isSearch: Boolean(this.found) });
    if (this.found) this.hits.show(this.foundFor, people, this.found.isComplete);
    if (!shown.hasFailed && this.list.isEndInSight) shown.loadMore();
  }

  /** The same name typed twice does the same: it picks, or takes out where everybody is picked from the start. */
  private pickByName(user: PersonModel): void {
    const isPicked = this.options.selectedUsers.has(user.id ?? '');
    if (isPicked === Boolean(this.spared)) this.toggleUserSelection(user);
  }
}

function isSomebodyElse({ id }: PersonModel): boolean {
  return id !== undefined && id !== loginUserManager.getUserId();
}
