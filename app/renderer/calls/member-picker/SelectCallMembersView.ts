/*
 * Lets the user choose which members of a group a call rings and gives the result as a
 * MemberChoice. The chips and the member list share one collection of selected users, so both work
 * on the same choice. Those unpicked are kept apart, because with everybody chosen the pages not
 * loaded yet are known only by who is left out. Changes of the selection lead to
 * handleSelectedUsersChange, which writes the count and switches the call button.
 */
import { ChipListComponent, ChipModel } from '../../components/controls/chips';
import { BaseView, type ChildView, View } from '../../components/view';
import { ALL_GROUP_MEMBERS, CONFERENCE_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { memberChipIcon, UsersListView } from '../../groups';
import type { MemberChoice } from '../../records/calls';
import type { AnyChat } from '../../records/chats';
import { type PersonModel, USER_STATUS, type UserModel, UsersCollection, workplaceOf } from '../../records/users';
import template from './selectMembersTemplate.hbs';
import './SelectCallMembersView.css';

/** A larger group opens with nobody picked. */
const MAX_PRESELECTED = 20;

interface Options {
  model: AnyChat;
  /** For the button that starts the call: without anybody to ring there is none. */
  handleBtnDisabled(isDisabled: boolean): void;
}

/** Whom a group's call rings. */
@View({ className: 'select-members' })
export class SelectCallMembersView extends BaseView<AnyChat, Options> {
  declare private selected: UsersCollection;
  /** Unpicked since the picker opened, or since everybody or nobody was chosen. */
  declare private excluded: Set<string>;
  /**
   * Set by the "select all" button only, not by a small group's preselection. While it holds,
   * members that are not loaded count as chosen.
   */
  declare private isSelectAllMembers: boolean;
  declare private beganFromNobody: boolean;
  declare private shownCount?: number;

  initialize(): void {
    this.selected = new UsersCollection();
    this.excluded = new Set();
    this.isSelectAllMembers = false;
    // A group of 20 starts with everybody, one of 21 with nobody.
    this.beganFromNobody = this.usersCount > MAX_PRESELECTED;
    // Backbone fires add before update, so a member picked again has left excluded by the time the
    // count is made.
    this.listenTo(this.selected, 'add', ({ id }) => this.excluded.delete(id));
    this.listenTo(this.selected, 'update reset', this.handleSelectedUsersChange);
  }

  render(): this {
    const handleChipRemoved = (user: object) => this.handleUserUnselected(user as UserModel);
    const isModerated = this.model.getSupportedCallTypes() === CONFERENCE_TYPES.CONFERENCE;
    this.$el.html(template({ usersCount: this.usersCount }));
    // The new shell has an empty count, which has to be written even if the number is the same as
    // before.
    this.shownCount = undefined;
    const chips = new ChipModel({
      items: this.selected,
      getChipIcon: (user) => memberChipIcon(user as UserModel, isModerated),
      getChipNote: (user) => workplaceOf(user.attributes),
      handleChipRemoved,
      handleIntersection: () => this.isSelectAllMembers && this.members?.fetchNextPageUsers(),
    });
    const members = this.createMembersList();
    this.setSubview('chips', new ChipListComponent({ el: this.$('.js-selected-members-list')[0], model: chips }));
    this.setSubview('members', members);
    this.setSubview('search', members.createSearch());
    for (const name of ['chips', 'members', 'search']) this.renderSubview(name);
    this.handleSelectedUsersChange();
    return this;
  }

  /** The user has picked or unpicked somebody. */
  get hasChoice(): boolean {
    // Starting from nobody, a pick is a choice; starting from everybody, only leaving somebody out
    // is.
    return this.beganFromNobody ? this.selected.length > 0 : this.excluded.size > 0;
  }

  getChoice(): MemberChoice {
    const ids = this.selected.map(({ id }) => String(id));
    // The user is in usersCount but not in the list: in a group of 8, 5 selected and 2 excluded
    // make 7, so all are known. With fewer known, the ids would be incomplete and null is given.
    const isEverybodyLoaded = ids.length + this.excluded.size >= this.usersCount - 1;
    return {
      selected: this.getSelectedParticipants(),
      excluded: this.getExcludedParticipants(),
      beganFromNobody: this.beganFromNobody,
      allSelectedIds: isEverybodyLoaded ? ids : null,
    };
  }

  getSelectedParticipants(): MemberChoice['selected'] {
    if (this.selected.length === 0) return null;
    return this.isSelectAllMembers ? ALL_GROUP_MEMBERS : this.selected.map(({ id }) => String(id));
  }

  getExcludedParticipants(): string[] | null {
    return this.excluded.size > 0 ? [...this.excluded] : null;
  }

  @Event('click .js-select-all-members')
  handleSelectAllMembers(): void {
    // Set before selectAll, as the additions it makes are counted by this mode. The call at the
    // end covers the case in which nothing was added.
    this.isSelectAllMembers = true;
    this.beganFromNobody = false;
    this.excluded.clear();
    this.members?.selectAll();
    this.handleSelectedUsersChange();
  }

  @Event('click .js-reset-all-members')
  handleResetAllMembers(): void {
    this.isSelectAllMembers = false;
    this.beganFromNobody = true;
    this.excluded.clear();
    this.members?.resetAll();
    this.selected.reset();
    // The chips hear of single removals only.
    this.getSubview<ChildView & BaseView>('chips')?.render();
  }

  remove(options?: unknown): this {
    super.remove(options);
    this.selected.release();
    return this;
  }

  private get usersCount(): number {
    return this.model.getUsersCount() ?? 0;
  }

  private get members(): UsersListView | undefined {
    return this.getSubview<UsersListView>('members');
  }

  private createMembersList(): UsersListView {
    const { chatId, chatType, room } = this.model.attributes;
    return new UsersListView({
      room: { chatId, chatType, readOnly: room?.readOnly },
      selectedUsers: this.selected,
      isGroupUsersList: true,
      isSelectAllByDefault: !this.beganFromNobody,
      handleUserUnselected: (user) => this.handleUserUnselected(user),
    });
  }

  private handleUserUnselected(user: PersonModel): void {
    // Comes before the removal, whose update event already counts with excluded: 64 members less 1
    // give 63.
    this.excluded.add(String(user.id));
    this.selected.remove(user.set({ status: USER_STATUS.USUAL }));
  }

  private handleSelectedUsersChange(): void {
    // The user counts as one in both cases, so 1 means that nobody is rung: 0 selected plus 1, or
    // a group of 8 less 7 excluded.
    const count = this.isSelectAllMembers ? this.usersCount - this.excluded.size : this.selected.length + 1;
    const isAnybodyRung = count > 1;
    // With everybody unpicked one by one, the mode ends, so that the next pick counts as a single
    // member.
    if (!isAnybodyRung) this.isSelectAllMembers = false;
    // "Select all" reports each member of a page, and the count is the same all the time.
    if (count === this.shownCount) return;
    this.shownCount = count;
    const text = `${localizationManager.get('group-members-selective-call')}: ${count}`;
    this.$('.js-selected-members-count').text(isAnybodyRung ? text : '');
    this.options.handleBtnDisabled(!isAnybodyRung);
  }
}
