import $ from 'jquery';
import { SearchComponent, SearchInputModel } from '../../components/controls/search';
import { Hits, keepSearching } from '../../components/hits';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import type { AnyChat } from '../../records/chats';
import { RoomUsersCollection } from '../../records/rooms';
import type { PersonModel } from '../../records/users';
import { PeopleListView } from '../rows';
import { SuccessorItemView } from './SuccessorItemView';

/**
 * The registered members of a room, of whom a leaving admin chooses successors. A newer server pages and searches them;
 * with an older one they are picked from the chat's own members. The choice outlasts searches, and raises "choice".
 */
@View({ className: 'room-leave__successors' })
export class SuccessorListView extends BaseView<AnyChat> {
  /** In the order in which they were chosen. */
  declare chosenIds: Set<string>;
  declare private isPaged: boolean;
  declare private members: RoomUsersCollection;
  declare private searchStr?: string;
  declare private list: PeopleListView;
  declare private hits: Hits<PersonModel>;

  initialize(): void {
    const { chatId, chatType } = this.model.attributes;
    const paramsUsersData = { excludeIds: loginUserManager.getUserId() ?? '', type: USER_TYPES.DEFAULT };
    this.chosenIds = new Set();
    this.isPaged = compareAvailabilityFeatures(MIN_SERVER_VERSION.NEW_LOAD_USER);
    this.members = this.isPaged
      ? new RoomUsersCollection(null, { chatId, chatType, paramsUsersData })
      : this.model.getChatUsers();
    this.list = new PeopleListView({
      createRow: (member) => this.createRow(member),
      onMoreWanted: () => this.loadNextPage(),
    });
    this.hits = new Hits<PersonModel>({
      mark: (member, isMarked) => member.set({ isHighLighted: isMarked }),
      reveal: (member) => this.list.bringIntoSight(this.getCandidates().indexOf(member)),
      pick: ({ id }) => this.choose(String(id), true),
    });
    this.registerSubview('list', this.list);
    keepSearching(this.list.el);
    this.listenTo(this.members, 'update reset change:isFetching', this.updateContactList);
  }

  /** `onReady` learns whether there is anything to show: candidates, or a failure that can be tried again. */
  load(onReady: (hasContent: boolean) => void): void {
    const finish = () => onReady(this.members.hasMissingPage || this.getCandidates().length > 0);
    if (this.isPaged || this.members.isFetching || this.members.length === 0) this.request(finish);
    else finish();
  }

  render(): this {
    const model = new SearchInputModel({
      onSearch: (text: string) => this.search(text),
      onCancel: () => this.search(undefined),
      hits: this.hits,
    });
    const field = new SearchComponent({ model });
    this.registerSubview('search', field);
    this.$el.append($('<div class="js-search-users">').append(field.render().el), this.list.el);
    this.list.$('ul').addClass('contacts-list').attr({ role: 'listbox', 'aria-multiselectable': 'true' });
    this.updateContactList();
    return this;
  }

  dropUsers(ids: readonly string[]): void {
    for (const id of ids) this.chosenIds.delete(id);
    this.members.remove(ids.flatMap((id) => this.members.get(id) ?? []));
    this.trigger('choice');
  }

  remove(): this {
    super.remove();
    if (this.isPaged) this.members.release();
    return this;
  }

  private loadNextPage(): void {
    if (this.members.isFetching || this.members.isReachedToEnd || !(this.isPaged || this.members.hasMissingPage))
      return;
    if (this.isPaged) this.members.incrementPage();
    this.request();
  }

  private request(onEnd?: () => void): void {
    const outcomes = { success: onEnd, error: onEnd };
    if (this.isPaged) this.members.fetch({ searchStr: this.searchStr, remove: false, ...outcomes });
    else this.members.fetchAll(outcomes);
  }

  private search(text: string | undefined): void {
    this.searchStr = text;
    if (this.isPaged) {
      this.members.reset();
      this.request();
    }
    this.updateContactList();
    this.list.el.scrollTop = 0;
  }

  private getCandidates(): PersonModel[] {
    if (this.isPaged) return [...this.members.models];
    const text = this.searchStr?.toLowerCase() ?? '';
    return this.members.filter(
      ({ id, attributes: { type, name } }) =>
        type === USER_TYPES.DEFAULT && id !== loginUserManager.getUserId() && (name ?? '').toLowerCase().includes(text),
    );
  }

  private updateContactList(): void {
    const candidates = this.getCandidates();
    const isLoading = this.members.isFetching;
    const state = {
      isLoading,
      isSearch: Boolean(this.searchStr),
      hasFailed: this.members.hasMissingPage && !isLoading,
    };
    this.list.show(candidates, state);
    this.hits.show(this.searchStr, candidates, this.members.isReachedToEnd);
  }

  private createRow(member: PersonModel): SuccessorItemView {
    const id = String(member.id);
    return new SuccessorItemView({
      model: member,
      list: this,
      isChosen: () => this.chosenIds.has(id),
      toggleSelectAdmin: () => this.choose(id, !this.chosenIds.has(id)),
    });
  }

  private choose(id: string, isChosen: boolean): void {
    if (isChosen) this.chosenIds.add(id);
    else this.chosenIds.delete(id);
    this.trigger('choice');
  }
}
