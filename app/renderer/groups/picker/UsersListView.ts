import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import type { CallTypeFlags, RoomUsersCollection } from '../../records/rooms';
import { type PersonModel, USER_STATUS, type UserExclusions, type UsersCollection } from '../../records/users';
import { GroupUserSelectItemView, PeopleListView } from '../rows';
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
  declare private hits?: Candidates;
  declare private highlighted?: PersonModel;
  /** While it is there, people are picked as they come, except these: the user has unpicked them. */
  declare private spared?: Set<unknown>;
  declare private ended: AbortController;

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
    if (isSelectAllByDefault) this.spared = new Set();
    this.everybody = this.createCandidates();

    this.listenTo(selectedUsers, 'add', ({ id }) => this.mirror(id));
    this.listenTo(selectedUsers, 'remove', ({ id }) => {
      this.spared?.add(id);
      this.mirror(id);
    });
    this.listenTo(selectedUsers, 'reset', () => this.everyListed.map(({ id }) => this.mirror(id)));
    this.listenTo(members, 'update reset', this.showPeople);
    if (!isGroupUsersList) {
      this.listenTo(channel('search-channel'), {
        [APP_EVENTS.HEADER_SEARCH_USERS]: this.handleSearch,
        [APP_EVENTS.HEADER_SEARCH_CANCEL]: () => this.handleSearch(),
      });
    }
    this.ended = new AbortController();
    // Before the page's own key handling, for which Enter presses the dialog's button.
    document.addEventListener('keydown', (event) => this.onKeyDown(event), {
      capture: true,
      signal: this.ended.signal,
    });
  }

  render(): this {
    this.$el.append(this.list.el);
    this.fetchNextPageUsers();
    return this;
  }

  fetchNextPageUsers(): void {
    this.shown.loadMore();
  }

  /** Without a text the whole list is back, as far as it was loaded. */
  handleSearch(text?: string): void {
    if (!text && !this.hits) return;
    this.dropHits();
    if (text) this.hits = this.createCandidates(text);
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
    this.ended.abort();
    this.dropHits();
    this.everybody.release();
    return super.remove(options);
  }

  private get shown(): Candidates {
    return this.hits ?? this.everybody;
  }

  private get people(): PersonModel[] {
    const { members } = this.options;
    return this.shown.users.filter((user) => isSomebodyElse(user) && !members?.has(user.id ?? ''));
  }

  private get everyListed(): PersonModel[] {
    return [...this.everybody.users.models, ...(this.hits?.users.models ?? [])];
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

  private dropHits(): void {
    if (!this.hits) return;
    this.stopListening(this.hits.users);
    this.hits.release();
    this.hits = this.highlighted = undefined;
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
    for (const candidates of [this.everybody, this.hits]) candidates?.users.get(id ?? '')?.set(state);
  }

  private showPeople(): void {
    const { people, shown } = this;
    if (this.hits && !people.some((user) => user === this.highlighted)) this.highlight(people[0]);
    this.list.show(people, { isLoading: shown.isLoading, hasFailed: shown.hasFailed, isSearch: Boolean(this.hits) });
    if (!shown.hasFailed && this.list.isEndInSight) shown.loadMore();
  }

  private highlight(user: PersonModel | undefined): void {
    this.highlighted?.set({ isHighLighted: false });
    this.highlighted = user?.set({ isHighLighted: true });
  }

  private onKeyDown(event: KeyboardEvent): void {
    const step = { ArrowDown: 1, ArrowUp: -1, Enter: 0 }[event.key];
    if (!this.highlighted || step === undefined || !this.isMeant(event.target)) return;
    event.preventDefault();
    event.stopPropagation();
    if (step === 0) this.toggleUserSelection(this.highlighted);
    else this.moveHighlight(this.people.indexOf(this.highlighted) + step);
  }

  private moveHighlight(index: number): void {
    const { people } = this;
    if (!people[index]) return;
    this.highlight(people[index]);
    this.list.bringIntoSight(index);
  }

  /** Buttons and rows have their own keys, and so has whatever lies over the list's dialog. */
  private isMeant(target: EventTarget | null): boolean {
    if (!(target instanceof Element) || target.closest('button, .person-row')) return false;
    return target === document.body || target.closest('[role="dialog"]') === this.el.closest('[role="dialog"]');
  }
}

function isSomebodyElse({ id }: PersonModel): boolean {
  return id !== undefined && id !== loginUserManager.getUserId();
}
